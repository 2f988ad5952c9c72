export interface TapOptions {
  shift?: boolean
  pullDown?: boolean
  /** The largest pull, in pixels. */
  pullMax?: number
  pullElement?: HTMLElement | null
}

/** "shiftstart", "shiftend" (with `xDif`) and "pulldown" (with `yDif`), dispatched on the element. */
export class TapEvent extends Event {
  constructor(
    type: 'shiftstart' | 'shiftend' | 'pulldown',
    readonly info?: { xDif?: number; yDif?: number },
  ) {
    super(type, { bubbles: true, cancelable: true })
  }
}

const DRAG_DISTANCE = 25
const START_EVENTS = ['touchstart', 'mousedown']
const FOLLOW_UP_EVENTS = ['touchmove', 'touchend', 'touchcancel', 'mousemove', 'mouseup']

/** Recognises a sideways shift and a pull-down on one element, and moves it along with the finger. */
export class Tap implements EventListenerObject {
  private moved = false
  private movement: '' | 'shift' | 'pulldown' = ''
  private startX = 0
  private startY = 0
  private xDif = 0
  private yDif = 0

  constructor(
    private readonly element: HTMLElement,
    private readonly options: TapOptions,
  ) {
    for (const type of START_EVENTS) element.addEventListener(type, this, { passive: true })
  }

  handleEvent(event: MouseEvent | TouchEvent): void {
    const point = 'touches' in event ? event.touches[0] : event
    if (START_EVENTS.includes(event.type)) {
      if (point) this.start(point)
    } else if (event.type.endsWith('move')) {
      if (point) this.move(point)
    } else this.end()
  }

  /** Puts back whatever a gesture has moved. */
  reset(): void {
    this.element.style.translate = ''
    if (this.options.pullElement) this.options.pullElement.style.translate = ''
  }

  destroy(): void {
    for (const type of [...START_EVENTS, ...FOLLOW_UP_EVENTS]) this.element.removeEventListener(type, this)
  }

  private start({ clientX, clientY }: Touch | MouseEvent): void {
    // A second finger does not begin a new gesture.
    if (this.movement) return
    this.moved = false
    this.startX = clientX
    this.startY = clientY
    for (const type of FOLLOW_UP_EVENTS) this.element.addEventListener(type, this, { passive: true })
  }

  private move({ clientX, clientY }: Touch | MouseEvent): void {
    this.xDif = clientX - this.startX
    this.yDif = clientY - this.startY
    if (!this.moved) this.recognise()

    const { pullElement, pullMax = 0 } = this.options
    if (this.movement === 'shift') this.element.style.translate = `${this.xDif}px`
    if (this.movement === 'pulldown' && pullElement) {
      pullElement.style.translate = `0 ${Math.min(Math.max(this.yDif, 0), pullMax)}px`
    }
  }

  /** The direction in which a drag begins decides what it is, for good. */
  private recognise(): void {
    const [sideways, vertical] = [Math.abs(this.xDif), Math.abs(this.yDif)]
    this.moved = Math.max(sideways, vertical) > DRAG_DISTANCE
    if (this.yDif > DRAG_DISTANCE && sideways < DRAG_DISTANCE) {
      if (this.options.pullDown && this.element.scrollTop <= 0) this.movement = 'pulldown'
    } else if (sideways > DRAG_DISTANCE && vertical < DRAG_DISTANCE && this.options.shift) {
      this.movement = 'shift'
      this.element.dispatchEvent(new TapEvent('shiftstart'))
    }
  }

  /** Forgets the gesture, so that the mouse events that a phone emulates after a touch cannot end it again. */
  private end(): void {
    for (const type of FOLLOW_UP_EVENTS) this.element.removeEventListener(type, this)
    const { movement, xDif, yDif } = this
    this.movement = ''
    if (movement === 'shift') this.element.dispatchEvent(new TapEvent('shiftend', { xDif }))
    if (movement === 'pulldown') this.element.dispatchEvent(new TapEvent('pulldown', { yDif }))
  }
}
