/*
 * Supplies the handbook's first articles as sketches, which seedHandbook turns into stored
 * articles in the order of this list. Article IDs are counted up as they are stored, so a sketch
 * put in at the front or taken out shifts the IDs of those after it; new ones are best added at
 * the end. What a sketch leaves out is filled in later: ZUB.city as its place, the store's default
 * language and no language group. Categories such as IN.safety + 1 are sums on the category's
 * number, so renumbering the categories moves these articles too.
 */
import { HANDBOOK_CATEGORY as IN } from '../../reference/categories'
import { HELP_ZUB, USER, ZUB } from '../../hotel/ids'
import { hoursAgo } from '../../tasks/seed/sketch'
import { allergens } from './allergens'
import type { ArticleSketch } from './sketch'

/**
 * These are IDs of people, used as creators, readers and the one who put an article in the trash.
 * Mind that resort is a person here, while ZUB.resort is a place: "Pool water checks" uses both,
 * one as createrID and one as zubID. Those in readBy get a read time and are also entered as told
 * about the article, so adding somebody there changes two things.
 */
const { manager, reception, technician, attendant, supervisor, dispatcher, resort } = USER
/**
 * Turns days into the hours that hoursAgo takes: days(80) asks for 1920 hours. Versions are stored
 * in the order they are added and are not sorted by time, so the counts within one article have to
 * fall from earlier over the article itself to proposed, as in the fire alarm with 300, 90 and 1.
 * A reviewStartDate is a point in time and goes through here too, but reviewInterval is a plain
 * number of days and must not.
 */
const days = (count: number) => hoursAgo(24 * count)

/** The German and the English text for a first day belong together. */
const FIRST_DAY = 1

/**
 * Three versions of the fire alarm article share these steps and differ in the first one: the
 * earlier text, the text in force and the proposal. Between the last two, the added words about
 * machines and stoves are therefore the whole difference. An edit to the fixed steps changes all
 * three at once, the past one included; a change meant for one version has to come in through the
 * argument, which is placed inside a list item as HTML.
 */
const alarmSteps = (first: string) => `
  <h2>When the alarm sounds</h2>
  <ol><li>${first}</li>
    <li>Leave by the nearest green exit. Never take a lift.</li>
    <li>Knock at the doors on your way and call out. Do not enter a room with smoke in it.</li>
    <li>Go to the assembly point in the car park and report to the head of your department.</li></ol>`
/**
 * Follows the steps in the version in force and in the proposal, but not in the earlier one, which
 * ends after the steps. The "[drawing]" in it is replaced when the article is added, separately
 * for each of the two texts, so both show the same picture. Keep it to one per text, since only
 * the first is replaced. A text under earlier is stored as it is written, so a "[drawing]" there
 * would stay visible as a word.
 */
const alarmRest = `
  <h2>The assembly point</h2><p>[drawing]</p>
  <p>It is at the far end of the car park, next to the bicycle stand. Nobody goes back in before the fire brigade says so.</p>
  <h2>What the front desk does</h2>
  <ul><li>Reads the detector on the panel and sends two people to look.</li>
    <li>Calls <b>112</b> if there is fire, smoke, or no answer within three minutes.</li>
    <li>Takes the evacuation folder with the guest list and the master key outside.</li></ul>
  <h2>A false alarm</h2>
  <p>Only the fire brigade or the technician on duty may reset the panel. Write down the detector, the time and the cause.</p>`

/** The first ones are also linked by the smart tags and by texts of the demo. */
export const articles = (): ArticleSketch[] => [
  {
    title: 'Restarting the boiler',
    categoryID: IN.maintenance,
    createrID: dispatcher,
    createTime: days(80),
    tags: 'heating,hot water',
    text: `<p>The boiler switches itself off when the pressure falls below 1.0 bar. Guests notice within half an hour.</p>
      <h2>Before you start</h2><p>Smell gas? Touch no switch, close the main valve, leave the room and call the emergency number on the door.</p>
      <h2>Steps</h2><ol><li>Read the pressure. Below 1.0 bar, open the blue filling valve until it shows 1.5.</li>
      <li>Hold <b>Reset</b> for five seconds.</li><li>Wait three minutes. The green light must stay on.</li>
      <li>Check the temperature at the return pipe after a quarter of an hour: at least 55 °C.</li></ol>
      <h2>It does not start</h2><p>Two attempts, no more. Then call the technician on duty and tell the front desk.</p>`,
    readBy: [technician, dispatcher],
  },
  {
    title: 'Your first day',
    categoryID: IN.welcome,
    createrID: manager,
    createTime: days(120),
    langGroup: FIRST_DAY,
    tags: 'new colleagues',
    text: `<p>Welcome! Nobody expects you to know everything today. Ask, also twice.</p>
      <h2>When you arrive</h2><ul><li>Come in by the staff entrance in the yard and ring.</li>
      <li>You get your locker key, your name badge and your uniform in the linen room.</li>
      <li>Your mentor shows you the house and both ways out from your place of work.</li></ul>
      <h2>Good to know</h2><p>Staff meals are from 11:00 to 13:30 and from 17:00 to 18:30. Phones stay silent where guests are.</p>
      <h2>If you are ill</h2><p>Call the front desk before your shift begins, at any hour. A message is not enough.</p>`,
    readBy: [reception, technician, attendant, supervisor],
  },
  {
    title: 'Pool water checks',
    zubID: ZUB.resort,
    categoryID: IN.resortSpa + 2,
    createrID: resort,
    createTime: days(60),
    tags: 'spa,safety',
    text: `<p>Three times a day: before opening, at noon and at closing time.</p>
      <table><tbody><tr><th>Value</th><th>Target</th><th>Close the pool</th></tr>
      <tr><td>pH</td><td>7.0 to 7.4</td><td>below 6.5 or above 7.8</td></tr>
      <tr><td>Free chlorine</td><td>0.3 to 0.6 mg/l</td><td>below 0.2 or above 1.2 mg/l</td></tr></tbody></table>`,
  },
  {
    title: 'Fire drill',
    categoryID: IN.safety + 1,
    createrID: supervisor,
    createTime: days(40),
    tags: 'safety',
    text: `<p>We practise twice a year, once of them at night. The date is in the news a week ahead, the hour is not.</p>
      <h2>Your part</h2><p>Behave as if it were real. Guests are invited, never forced.</p>`,
    readBy: [manager, attendant],
  },
  {
    title: 'Lost property',
    categoryID: IN.frontOffice,
    createrID: reception,
    createTime: days(33),
    tags: 'guests',
    text: `<p>What a guest leaves behind is theirs. Treat every thing as if they stood beside you.</p>
      <h2>You have found something</h2><ol><li>Leave it where it is and take a photo.</li>
      <li>Put it in a bag with the room number, the date and your name.</li><li>Bring it to the front desk before your shift ends.</li></ol>
      <h2>How long we keep it</h2><table><tbody><tr><th>What</th><th>Where</th><th>How long</th></tr>
      <tr><td>Money, jewellery, papers</td><td>Safe</td><td>6 months, then the lost property office</td></tr>
      <tr><td>Phones, cameras</td><td>Safe</td><td>6 months</td></tr><tr><td>Clothes, books, chargers</td><td>Store room B</td><td>3 months</td></tr>
      <tr><td>Food, opened cosmetics</td><td>Nowhere</td><td>Thrown away at once</td></tr></tbody></table>
      <h2>A guest asks</h2><p>Never say on the phone what was found. Let the guest describe it first.</p>`,
    readBy: [attendant, supervisor, manager],
  },
  { ...allergens, categoryID: IN.kitchen + 1, createrID: supervisor, createTime: days(4) },
  {
    title: 'Keys and key cards',
    categoryID: IN.frontOffice + 1,
    createrID: reception,
    createTime: days(21),
    tags: 'keys,safety',
    text: `<p>Whoever holds a master key is responsible for every room in the house.</p>
      <h2>Handing out</h2><ul><li>Sign for each key in the key book, with the time.</li><li>Keys never leave the house. Not even over lunch.</li>
      <li>Open a room for a guest only after the front desk has checked name and papers.</li></ul>
      <h2>A key is missing</h2><ol><li>Tell the front desk <b>at once</b>, at any hour. Nobody is blamed for a quick call.</li>
      <li>The front desk blocks the card in the lock system.</li><li>For a metal key, the technician changes the cylinder the same day.</li></ol>
      <h2>A card does not open</h2><p>Hold it flat and take it away slowly. If the lock blinks red twice, its battery is low: report a repair.</p>`,
    readBy: [attendant, technician],
  },
  {
    title: 'Fire alarm: what to do',
    categoryID: IN.safety + 1,
    createrID: manager,
    createTime: days(90),
    drawing: 'assemblyPoint',
    tags: 'safety,emergency',
    earlier: [{ createTime: days(300), text: alarmSteps('Stop working.') }],
    meta: { 2: ['SAF-204'], 3: { 33: 'Yearly' } },
    text: alarmSteps('Stay calm and stop what you are doing.') + alarmRest,
    proposed: {
      title: 'Fire alarm: what to do',
      createrID: supervisor,
      createTime: days(1),
      approval: 'pending',
      tags: 'safety,emergency',
      text: alarmSteps('Stay calm, stop what you are doing and switch off machines and stoves.') + alarmRest,
    },
    readBy: [reception, attendant, technician, supervisor],
  },
  {
    title: 'Minibar: filling and billing',
    categoryID: IN.housekeeping,
    createrID: supervisor,
    createTime: days(16),
    tags: 'minibar',
    text: `<p>We check the minibar every day, also when the guest stays.</p>
      <h2>Filling</h2><ul><li>Oldest bottles to the front, labels forwards.</li><li>Take out what expires within 14 days.</li><li>A broken seal counts as opened.</li></ul>
      <h2>Billing</h2><p>Enter what is missing in the app before you leave the room. After check-out, call the front desk as well: the guest may be standing there.</p>
      <h2>The guest disagrees</h2><p>We do not argue about a bottle of water. The front desk takes it off the bill.</p>`,
    readBy: [attendant],
  },
  {
    title: 'Cleaning order of a room',
    categoryID: IN.housekeeping + 1,
    createrID: supervisor,
    createTime: days(12),
    drawing: 'cleaningOrder',
    tags: 'cleaning',
    earlier: [
      {
        createTime: days(200),
        text: '<p>From the window to the door.</p><ol><li>Air the room.</li><li>Make the bed.</li><li>Clean the bathroom.</li></ol>',
      },
      {
        createTime: days(100),
        isMinor: true,
        text: '<p>From the window to the door.</p><ol><li>Air the room.</li><li>Strip and make the bed.</li><li>Clean the bathroom.</li></ol>',
      },
    ],
    text: `<p>From the window to the door, from top to bottom. So you never step on what is clean.</p><p>[drawing]</p>
      <ol><li><b>Window</b>: open it, draw the curtains, check the lamps.</li><li><b>Rubbish and cups</b>: out of the room first.</li>
      <li><b>Desk</b>: dust, remote control, telephone.</li><li><b>Bed</b>: strip, look underneath, make it with fresh linen.</li>
      <li><b>Bathroom</b>: let the cleaner work while you make the bed.</li><li><b>Floor</b>: vacuum backwards to the door.</li></ol>
      <h2>How long it takes</h2><p>A departure takes about 28 minutes, a stay 16. Call for help rather than leave something out.</p>
      <h2>Do not disturb</h2><p>Respect the sign until 14:00. Then the front desk calls the guest.</p>`,
    readBy: [attendant, manager],
  },
  {
    title: 'Cleaning agents and cloths',
    categoryID: IN.housekeeping + 2,
    createrID: supervisor,
    createTime: days(200),
    drawing: 'clothColours',
    reviewStartDate: days(2),
    reviewInterval: 180,
    tags: 'cleaning,safety',
    text: `<p>[drawing]</p><h2>Never mix</h2><p>Descaler and bleach together give off <b>poisonous gas</b>. One agent, rinse, then the next.</p>
      <h2>In your eyes</h2><p>Rinse with water for ten minutes, call for help, take the bottle along to the doctor.</p>`,
    readBy: [attendant],
  },
  {
    title: 'First aid',
    categoryID: IN.safety + 2,
    createrID: manager,
    createTime: days(150),
    tags: 'emergency',
    text: `<p>Call <b>112</b>, then the front desk. Somebody has to meet the ambulance at the door.</p>
      <h2>Where to find things</h2><ul><li>First-aid boxes: front desk, kitchen, linen room, workshop</li><li>Defibrillator: lobby, left of the lifts</li></ul>`,
    proposed: {
      title: 'First aid',
      createrID: reception,
      createTime: days(3),
      approval: 'declined',
      feedback: '<p>Please keep the number of the ambulance in the first line.</p>',
      text: '<p>Call the front desk. Somebody has to meet the ambulance at the door.</p>',
    },
  },
  {
    title: 'Night audit, step by step',
    categoryID: IN.frontOffice + 3,
    createrID: reception,
    createTime: days(50),
    tags: 'night',
    text: `<p>Begin when the bar has closed, at the latest at 02:30.</p><ol><li>Count the cash and compare it with the till.</li>
      <li>Go through the arrivals that have not come.</li><li>Check rates and open bills.</li><li>Close the day in the front desk system.</li>
      <li>Print the fire list. It must never be older than a day.</li></ol>`,
  },
  {
    title: 'Somebody is stuck in a lift',
    categoryID: IN.maintenance,
    createrID: technician,
    createTime: days(28),
    tags: 'lift,emergency',
    text: `<p>Talk to them first: help is on its way, and there is enough air.</p>
      <h2>Steps</h2><ol><li>Call the lift service. The number is on the lift door and at the front desk.</li>
      <li>Lock the lift on all floors with the red sign.</li><li>Stay within hearing and speak every five minutes.</li></ol>
      <p>Never force the doors. Somebody unwell in the lift? Call 112.</p>`,
    readBy: [dispatcher, reception],
  },
  {
    title: 'Late check-out',
    categoryID: IN.frontOffice + 1,
    createrID: reception,
    createTime: days(9),
    trashUserID: reception,
    text: `<p>Until 13:00 free of charge if the room is not needed, until 18:00 for half the rate. Tell housekeeping at once.</p>`,
  },
  {
    title: 'Ihr erster Tag',
    categoryID: IN.welcome,
    createrID: manager,
    createTime: days(110),
    langGroup: FIRST_DAY,
    lang: 'de_DE.utf8.quivora',
    text: `<p>Herzlich willkommen! Niemand erwartet, dass Sie heute schon alles wissen. Fragen Sie, auch zweimal.</p>
      <h2>Wenn Sie ankommen</h2><ul><li>Kommen Sie durch den Personaleingang im Hof und klingeln Sie.</li>
      <li>In der Wäschekammer bekommen Sie Schlüssel, Namensschild und Uniform.</li></ul>`,
  },
  {
    title: 'Approving overtime',
    categoryID: IN.management,
    createrID: manager,
    createTime: days(70),
    text: `<p>Overtime is agreed before it is worked. More than ten hours a day are never possible.</p>`,
  },
  {
    title: 'Working without a network',
    zubID: HELP_ZUB,
    categoryID: IN.helpRoot,
    createrID: manager,
    createTime: days(400),
    text: `<p>In a stairwell or a cellar the phone loses its network. What you have opened before stays readable.</p>
      <h2>What you write</h2><p>A message or a checklist answer waits on the phone and is sent once the network is back. A form says so if it could not be saved: leave it open and try again.</p>
      <h2>Before a long way down</h2><p>Open the task and the article that you will need. Then they are on the phone.</p>`,
  },
  {
    title: 'Smart tags',
    zubID: HELP_ZUB,
    categoryID: IN.helpRoot + 1,
    createrID: manager,
    createTime: days(410),
    text: `<p>Hold the phone against the tag at a door or a machine, or scan its code. You see what is open there, and can report a repair for the very place.</p>`,
  },
]
