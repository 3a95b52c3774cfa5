import type { ScrollEvent } from 'react-native-reanimated';
import { ScrollGestures } from './gestures';

type Step = (gestures: ScrollGestures) => void;

const to =
  (y: number): Step =>
  (gestures) =>
    gestures.scroll({ contentOffset: { x: 0, y } } as ScrollEvent);
/** What was told too late: another screen covers the page by then. */
const covered: Step = (gestures) =>
  gestures.scroll({ contentOffset: { x: 0, y: 0 }, layoutMeasurement: { width: 0, height: 0 } } as ScrollEvent);
const touch: Step = (gestures) => gestures.touch();
const letGo: Step = (gestures) => gestures.letGo();
const wheel: Step = (gestures) => gestures.turnWheel();
const wait: Step = () => jest.advanceTimersByTime(200);

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

it.each<{ what: string; steps: readonly Step[]; told: string }>([
  { what: 'the app scrolls', steps: [to(50), to(90), wait], told: 'Scroll 50, Scroll 90' },
  { what: 'a covered page stays where it is', steps: [to(50), covered, to(60)], told: 'Scroll 50, Scroll 60' },
  { what: 'a tap is no drag', steps: [touch, letGo, to(50)], told: 'Scroll 50' },
  {
    what: 'a drag that ends at rest',
    steps: [touch, to(10), to(20), letGo, to(20), wait, to(60)],
    told: 'BeginDrag 0, Scroll 10, Scroll 20, EndDrag 20, Scroll 20, Scroll 60',
  },
  {
    what: 'a flick that a finger stops',
    steps: [touch, to(10), letGo, to(40), to(60), touch, to(50)],
    told: 'BeginDrag 0, Scroll 10, EndDrag 10, MomentumBegin 10, Scroll 40, Scroll 60, MomentumEnd 60, BeginDrag 60, Scroll 50',
  },
  {
    what: 'a turn of the wheel, then the app',
    steps: [wheel, to(30), wheel, to(70), wait, to(0)],
    told: 'BeginDrag 0, EndDrag 0, MomentumBegin 0, Scroll 30, Scroll 70, MomentumEnd 70, Scroll 0',
  },
])('tells who scrolled: $what', ({ steps, told }) => {
  const heard: string[] = [];
  const gestures = new ScrollGestures((what, { contentOffset }) => heard.push(`${what.slice(2)} ${contentOffset.y}`));
  for (const step of steps) step(gestures);
  expect(heard.join(', ')).toBe(told);
});
