/** Lets Enter and Space stand for a tap on a piece of a text. */
export function allowKeyboard(element: HTMLElement): void {
  element.tabIndex = 0
  element.addEventListener('keydown', (event) => {
    if (event.target !== element || !['Enter', ' '].includes(event.key)) return
    event.preventDefault()
    element.click()
  })
}

export function makeButton(element: HTMLElement, label: string): void {
  element.setAttribute('role', 'button')
  element.setAttribute('aria-label', label)
  allowKeyboard(element)
}
