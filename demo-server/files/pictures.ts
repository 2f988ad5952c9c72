/** Every picture of the demo is drawn here. The label picks its colours, and gives a logo its initials. */
const motifs = {
  // Shapes are painted in order, so later ones cover earlier ones. The label colours the wall, the
  // headboard and the blanket, and the rest is fixed.
  room: (tone: Tone) =>
    photo(`
    <rect width="800" height="600" fill="${tone(90)}"/><rect y="450" width="800" height="150" fill="#c9b39a"/>
    <rect x="560" y="90" width="170" height="220" rx="6" fill="#cfe8f7" stroke="#fff" stroke-width="12"/>
    <rect x="130" y="210" width="360" height="150" rx="18" fill="${tone(35)}"/>
    <rect x="160" y="280" width="135" height="60" rx="20" fill="#fff"/>
    <rect x="325" y="280" width="135" height="60" rx="20" fill="#fff"/>
    <rect x="100" y="330" width="420" height="160" rx="20" fill="#f8f6f2"/>
    <rect x="100" y="395" width="420" height="55" fill="${tone(55)}"/>
    <rect x="570" y="385" width="90" height="95" rx="6" fill="#8a6d50"/>
    <path d="M595 325h40l14 40h-68zM611 365h8v20h-8z" fill="#f4cf73"/>`),

  // Each tile is 96 wide in a step of 100, so the white rectangle underneath shows through as
  // joints 4 wide.
  bathroom: (tone: Tone) =>
    photo(`
    <pattern id="tiles" width="100" height="100" patternUnits="userSpaceOnUse">
      <rect width="96" height="96" fill="${tone(86)}"/>
    </pattern>
    <rect width="800" height="600" fill="#fff"/><rect width="800" height="600" fill="url(#tiles)"/>
    <path d="M470 380V220a55 55 0 0 0-110 0v25" fill="none" stroke="#8d99a3" stroke-width="26"/>
    <path d="M360 275c26 34 22 56 0 56s-26-22 0-56z" fill="#4aa3df"/>
    <path d="M190 380h420c0 110-90 150-210 150s-210-40-210-150z" fill="#fff" stroke="#b9c2c9" stroke-width="6"/>`),

  // Only the mountains take the label's colour.
  outdoors: (tone: Tone) =>
    photo(`
    <rect width="800" height="600" fill="#d3ebf8"/><circle cx="640" cy="130" r="58" fill="#fbd872"/>
    <path d="M0 380l170-170 150 150 130-100 350 170v170H0z" fill="${tone(60)}"/>
    <path d="M0 450q220-90 420-20t380-20v190H0z" fill="#6fa878"/>
    <rect x="190" y="490" width="420" height="80" rx="40" fill="#6cc4e6" stroke="#fff" stroke-width="10"/>`),

  // Takes no tone, so it looks the same for any label. The two gradients are found by their IDs
  // within the drawing.
  sunset: () =>
    photo(`
    <linearGradient id="sky" x2="0" y2="1"><stop stop-color="#2f3f7d"/><stop offset=".45" stop-color="#e0647a"/>
      <stop offset="1" stop-color="#ffc46b"/></linearGradient>
    <linearGradient id="sea" x2="0" y2="1"><stop stop-color="#f2906f"/><stop offset="1" stop-color="#25315f"/></linearGradient>
    <rect width="800" height="380" fill="url(#sky)"/><circle cx="470" cy="345" r="74" fill="#fff1c4"/>
    <rect y="370" width="800" height="230" fill="url(#sea)"/>
    <path d="M400 400h140M380 440h180M350 490h240M420 540h110" stroke="#ffe3a6" stroke-width="9" stroke-linecap="round" opacity=".75"/>
    <path d="M0 370v-60h40v-50h50v30h40v-70h30v90h60v-30h40v90z" fill="#2a2850"/>
    <path d="M620 368v-150l92 138zM610 240v116h-66zM520 376h210l-34 42H554z" fill="#20204a"/>`),

  // Its colours are fixed as well, whatever the label.
  cake: () =>
    photo(`
    <rect width="800" height="600" fill="#fbe3d6"/><rect y="440" width="800" height="160" fill="#b98563"/>
    <circle cx="120" cy="130" r="60" fill="#f39aa5"/><circle cx="680" cy="110" r="70" fill="#8fc7c0"/><circle cx="590" cy="190" r="44" fill="#f7cf6a"/>
    <path d="M120 190v190M680 180v210M590 234v140" stroke="#c9a99a" stroke-width="4"/>
    <ellipse cx="400" cy="500" rx="270" ry="38" fill="#fff"/>
    <rect x="200" y="350" width="400" height="145" rx="22" fill="#7a4630"/><rect x="255" y="235" width="290" height="135" rx="22" fill="#8d5338"/>
    <path d="M200 372q0-34 34-34h332q34 0 34 34v26q-25 44-50 0-25 38-50 0-25 46-50 0-25 36-50 0-25 44-50 0-25 38-50 0-25 46-50 0-25 36-50 0zM255 258q0-34 34-34h222q34 0 34 34v18q-24 40-48 0-24 34-48 0-25 42-49 0-24 34-48 0-25 40-49 0-24 34-48 0z" fill="#fff6ee"/>
    <path d="M330 224v-66M400 224v-76M470 224v-66" stroke="#e2657a" stroke-width="14" stroke-linecap="round"/>
    <path d="M330 150c-16-20 0-34 0-44 10 14 16 26 0 44zM400 140c-16-20 0-34 0-44 10 14 16 26 0 44zM470 150c-16-20 0-34 0-44 10 14 16 26 0 44z" fill="#f9a825"/>`),

  // Head and shoulders share one tone, on a lighter shade of the same hue.
  portrait: (tone: Tone) =>
    square(`
    <rect width="200" height="200" fill="${tone(88)}"/><circle cx="100" cy="80" r="36" fill="${tone(48)}"/>
    <path d="M28 200c0-50 32-72 72-72s72 22 72 72z" fill="${tone(48)}"/>`),

  // The one motif that prints something from its label. The initials are letters only, so they
  // cannot break the markup and need no escaping.
  logo: (tone: Tone, label: string) =>
    square(`
    <rect width="200" height="200" rx="44" fill="${tone(32)}"/>
    <text x="100" y="128" text-anchor="middle" font-family="serif" font-size="84" fill="#fff">${initialsOf(label)}</text>`),
}

/**
 * Follows the keys above, so a new drawing becomes a valid motif without a second list.
 */
export type Motif = keyof typeof motifs

/** The picture's own colour at a lightness in percent. */
type Tone = (lightness: number) => string

/**
 * Keep width and height next to each other, in this order and near the start: imageSize finds them
 * with a pattern that expects just that.
 */
const svg = (width: number, height: number, shapes: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}">${shapes}</svg>`
/**
 * The shapes of a photo are laid out for these 800 by 600 units, those of a square for 200 by 200.
 */
const photo = (shapes: string) => svg(800, 600, shapes)
const square = (shapes: string) => svg(200, 200, shapes)

/**
 * Takes each letter that does not follow another letter, and keeps two. "Harbour-view Spa" gives
 * H, V and S, so "HV". A label without letters gives an empty text.
 */
const initialsOf = (label: string) =>
  (label.match(/(?<!\p{L})\p{L}/gu) ?? []).slice(0, 2).join('').toUpperCase()

/**
 * Checks own keys only, so a folder named "constructor" in an address does not pass for a motif.
 */
export function isMotif(name: string): name is Motif {
  return Object.hasOwn(motifs, name)
}

export function drawPicture(motif: Motif, label: string): string {
  // Adds up the bytes to a hue from 0 to 359, so the same label has the same colour on each run.
  // For "AB", 65 is followed by (65 * 31 + 66) % 360 = 281.
  const hue = Buffer.from(label).reduce((sum, byte) => (sum * 31 + byte) % 360, 0)
  // Hue and saturation are settled here, and a motif varies only the lightness.
  return motifs[motif]((lightness) => `hsl(${hue} 38% ${lightness}%)`, label)
}

/** The server path of a picture that needs no signature, such as a member's `image` or a zub's `logo`. */
export function picturePath(motif: Motif, label: string): string {
  // Runs of other characters become one hyphen, so "Sea & Sun" gives "Sea-Sun". The route reads
  // the label back from this path, so the served picture takes its hue from the shortened form.
  return `images/${motif}/${label.replace(/\W+/g, '-')}.svg`
}
