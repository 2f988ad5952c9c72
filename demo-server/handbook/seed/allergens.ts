/**
 * Builds the HTML of the breakfast allergen article from a table of dishes, once, when the module
 * is loaded. COLUMNS gives both the header cells and the order in which each row is filled, so a
 * heading and the cells below it stay in line when an allergen is added or moved. The export holds
 * only title, tags and text; the list of articles spreads it and adds category, creator and time.
 * Names in DISHES are plain strings and must match a column letter for letter: a misspelt allergen
 * raises no error and is simply absent from its row.
 */
const COLUMNS = [
  ...['Gluten', 'Crustaceans', 'Eggs', 'Fish', 'Peanuts', 'Soya', 'Milk', 'Nuts', 'Celery'],
  ...['Mustard', 'Sesame', 'Sulphites', 'Lupin', 'Molluscs'],
]

/** By dish: what it contains, and in brackets what it may hold traces of. */
const DISHES: [name: string, contains: string[], traces?: string[]][] = [
  ['Bread rolls', ['Gluten'], ['Sesame', 'Soya', 'Nuts']],
  ['Rye bread', ['Gluten'], ['Sesame']],
  ['Gluten-free bread', ['Eggs', 'Soya']],
  ['Croissants', ['Gluten', 'Eggs', 'Milk'], ['Nuts']],
  ['Scrambled eggs', ['Eggs', 'Milk']],
  ['Bacon', [], ['Mustard', 'Celery']],
  ['Sausages', ['Mustard', 'Celery']],
  ['Smoked salmon', ['Fish']],
  ['Prawn salad', ['Crustaceans', 'Eggs', 'Mustard', 'Sulphites']],
  ['Muesli', ['Gluten', 'Nuts'], ['Peanuts', 'Soya', 'Sesame']],
  ['Fruit salad', []],
  ['Yoghurt', ['Milk']],
  ['Oat drink', ['Gluten']],
  ['Hazelnut spread', ['Milk', 'Nuts', 'Soya']],
]

/**
 * A dish without a third entry gets an empty list of traces. Bread rolls come out as the name, one
 * "yes" (Gluten), three "traces" (Sesame, Soya, Nuts) and ten empty cells, which makes the 15
 * cells that the header has as well.
 */
const rows = DISHES.map(([name, contains, traces = []]) => {
  const cells = COLUMNS.map((allergen) => {
    // Asked before the traces, so an allergen that stands in both lists shows the stronger "yes".
    if (contains.includes(allergen)) return '<td><b>yes</b></td>'
    // The cell is written even when it is empty. Leaving it out would move the rest of the row to
    // the left, under the wrong allergens.
    return `<td>${traces.includes(allergen) ? 'traces' : ''}</td>`
  })
  return `<tr><td>${name}</td>${cells.join('')}</tr>`
})

/** What a new colleague looks up with one hand. */
export const allergens = {
  title: 'Allergens at the breakfast buffet',
  tags: 'allergens,breakfast,guests',
  text: `<p><b>Never guess.</b> If you are not sure, say so and ask the kitchen on 210. A wrong answer can cost a life.</p>
    <h2>The list</h2>
    <table><tbody><tr><th>Dish</th>${COLUMNS.map((name) => `<th>${name}</th>`).join('')}</tr>${rows.join('')}</tbody></table>
    <p>Traces: made in the same kitchen or on the same machine.</p>
    <h2>A guest tells you of an allergy</h2>
    <ol><li>Repeat what they said, so that nothing is misheard.</li><li>Show them this list.</li>
      <li>Offer a plate from the kitchen, made with clean boards and knives.</li></ol>
    <h2>A reaction</h2>
    <p>Swollen lips, a rash or trouble breathing: call <b>112</b> at once, then the front desk. Ask for an adrenaline pen and stay with the guest.</p>
    <h3>Until help is there</h3>
    <p>Let them sit upright. If they faint, lay them on their side.</p>`,
}
