/*
 * Builds two small HTML pages, terms and privacy, in German or English. The language in the path
 * picks a Page from one of the two tables, and send puts it into a fixed frame and answers. The
 * routes hang on api.open and use nothing but the path, and nothing is stored.
 */
import type { Api, OpenCall } from '../api'

interface Page {
  language: 'de' | 'en'
  title: string
  paragraphs: readonly string[]
}

/**
 * The Record type demands an entry for each language of Page, so a new language does not compile
 * until both tables have it.
 */
const terms: Record<Page['language'], Page> = {
  en: {
    language: 'en',
    title: 'Terms of use',
    paragraphs: [
      'You use the service for your work in the hotel, under your own name, and keep your password to yourself.',
      'What you write can be read by the colleagues it is meant for. Write to them as you would speak to them.',
      'The hotel decides who has an account, and for how long.',
    ],
  },
  de: {
    language: 'de',
    title: 'Nutzungsbedingungen',
    paragraphs: [
      'Sie nutzen den Dienst für Ihre Arbeit im Hotel, unter Ihrem eigenen Namen, und behalten Ihr Passwort für sich.',
      'Was Sie schreiben, lesen die Kollegen, für die es bestimmt ist. Schreiben Sie ihnen so, wie Sie mit ihnen sprechen.',
      'Das Hotel entscheidet, wer ein Konto hat und wie lange.',
    ],
  },
}

const privacy: Record<Page['language'], Page> = {
  en: {
    language: 'en',
    title: 'Privacy agreement',
    paragraphs: [
      'The hotel stores your name, your picture, how you can be reached, and what you enter in the app.',
      'It needs that to plan the work and to pass it on. Nobody outside the hotel gets it.',
      'You can see and change your details in your profile. When you leave the hotel, they are deleted.',
    ],
  },
  de: {
    language: 'de',
    title: 'Datenschutzerklärung',
    paragraphs: [
      'Das Hotel speichert Ihren Namen, Ihr Bild, wie Sie zu erreichen sind und was Sie in der App eingeben.',
      'Es braucht das, um die Arbeit zu planen und weiterzugeben. Niemand außerhalb des Hotels bekommt es.',
      'In Ihrem Profil können Sie Ihre Angaben sehen und ändern. Wenn Sie das Hotel verlassen, werden sie gelöscht.',
    ],
  },
}

/**
 * The style sits in the body tag itself, so the page needs no second request for a stylesheet.
 */
const STYLE = 'max-width: 40rem; margin: 2rem auto; padding: 0 1rem; font: 1rem/1.5 system-ui, sans-serif'

/**
 * Puts title and paragraphs into the markup as they stand, so the texts in the tables must already
 * be valid HTML.
 */
function send({ response }: OpenCall, { language, title, paragraphs }: Page): void {
  const text = paragraphs.map((paragraph) => `<p>${paragraph}</p>`).join('')
  response.type('html').send(
    `<!doctype html><html lang="${language}"><meta charset="utf-8">
<meta name="viewport" content="width=device-width"><title>${title}</title>
<body style="${STYLE}"><h1>${title}</h1>${text}</body></html>`,
  )
}

/**
 * Anything but de gives English, so an unknown language such as fr still gets a page.
 */
const languageOf = ({ params }: OpenCall) => (params.text('language') === 'de' ? 'de' : 'en')

/** What a newcomer has to read and accept. The browser opens it, without a session. */
export function pageRoutes(api: Api): void {
  api.open.get('pages/terms/:language', (call) => send(call, terms[languageOf(call)]))
  // The product in the path is not read: each product gets the same agreement.
  api.open.get('pages/privacy/:product/:language', (call) => send(call, privacy[languageOf(call)]))
}
