/**
 * Browsers tell that something scrolled, not who did it. This puts a phone's drags and momentum
 * together from the touches and the wheel on the scroll view.
 *
 * A scroll under a finger is a drag, and momentum what goes on without it. A turn of the wheel
 * counts as a flick: a drag that ends at once, then momentum until the page stands still. Every
 * other scroll is the app's own.
 */
import type { ScrollEvent } from 'react-native-reanimated';
import type { ScrollHandlers } from './types';

/** A page that tells no scroll for so long stands still. */
const STILL_MS = 150;
const START = { x: 0, y: 0 };

type Phase = 'rest' | 'drag' | 'released' | 'momentum';

export class ScrollGestures {
  private phase: Phase = 'rest';
  private isTouched = false;
  private isWheelTurning = false;
  private last?: ScrollEvent;
  private stillness?: ReturnType<typeof setTimeout>;
  private wheelRest?: ReturnType<typeof setTimeout>;

  constructor(private readonly tell: (what: keyof ScrollHandlers, event: ScrollEvent) => void) {}

  readonly touch = (): void => {
    this.isTouched = true;
    this.settle();
  };

  readonly letGo = (): void => {
    this.isTouched = false;
    if (this.phase !== 'drag' || !this.last) return;
    this.phase = 'released';
    this.tell('onEndDrag', this.last);
    this.awaitStillness();
  };

  readonly turnWheel = (): void => {
    this.isWheelTurning = true;
    clearTimeout(this.wheelRest);
    this.wheelRest = setTimeout(() => {
      this.isWheelTurning = false;
    }, STILL_MS);
  };

  readonly scroll = (event: ScrollEvent): void => {
    // A page that has been covered since has no height, and its offset reads as 0 until it is back.
    if (event.layoutMeasurement?.height === 0) return;
    // Read once: the event's offset follows the page as it moves on.
    const { x, y } = event.contentOffset;
    const from = this.last?.contentOffset ?? START;
    // The last scroll of a movement is told twice.
    if (x !== from.x || y !== from.y) this.begin({ ...event, contentOffset: from });
    this.last = { ...event, contentOffset: { x, y } };
    this.tell('onScroll', this.last);
    if (this.phase === 'momentum') this.awaitStillness();
  };

  readonly stop = (): void => {
    clearTimeout(this.stillness);
    clearTimeout(this.wheelRest);
  };

  private begin(start: ScrollEvent): void {
    if (this.phase === 'rest' && this.isTouched) {
      this.phase = 'drag';
      this.tell('onBeginDrag', start);
    } else if (this.phase === 'rest' && this.isWheelTurning) {
      this.phase = 'released';
      this.tell('onBeginDrag', start);
      this.tell('onEndDrag', start);
    }
    if (this.phase !== 'released') return;
    this.phase = 'momentum';
    this.tell('onMomentumBegin', start);
  }

  private awaitStillness(): void {
    clearTimeout(this.stillness);
    this.stillness = setTimeout(this.settle, STILL_MS);
  }

  private readonly settle = (): void => {
    clearTimeout(this.stillness);
    const hadMomentum = this.phase === 'momentum';
    if (this.phase !== 'drag') this.phase = 'rest';
    if (hadMomentum && this.last) this.tell('onMomentumEnd', this.last);
  };
}
