import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { DeepLinkArrival } from './deepLinkArrival';

/** Enough for the frames in which a target draws itself. */
const DRAWN_MS = 200;
const OVERDUE_MS = 2000 + DRAWN_MS;
let current: DeepLinkArrival | undefined;
const OFFERS = { key: 'offer', widgetContext: { cardId: 'c1' } };

function startLink(target: 'screen' | 'widget' | 'overlay' | null, focusedRoute = 'CardsList') {
  const link = { active: true, target };
  const arrival = new DeepLinkArrival({
    isDeepLinkTransitionActive: () => link.active,
    getDirectNavTarget: () => link.target,
    getTargetCardId: () => 'c1',
    getTargetWidgetKey: () => 'offer',
    setDeepLinkTransitionPending: (pending) => {
      link.active = pending;
    },
  });
  arrival.begin(focusedRoute);
  current = arrival;
  return { arrival, link };
}

const request = (data: Record<string, object | string>) => globalEventEmitter.emit(Events.NAVIGATION_REQUESTED, data);

let reasons: string[] = [];
let release: () => void;

beforeEach(() => {
  jest.useFakeTimers();
  reasons = [];
  release = globalEventEmitter.on(Events.DEEP_LINK_TARGET_READY, ({ screen }) => reasons.push(screen));
});
afterEach(() => {
  current?.dispose();
  release();
  jest.useRealTimers();
});

type Step = (arrival: DeepLinkArrival) => void;
const wait =
  (ms: number): Step =>
  () =>
    jest.advanceTimersByTime(ms);

it.each<{ why: string; target: Parameters<typeof startLink>[0]; focused?: string; steps: Step[]; expected: string[] }>([
  {
    why: 'a screen is in front already',
    target: 'screen',
    focused: 'OfferDetail',
    steps: [],
    expected: ['screen-immediate'],
  },
  {
    why: 'a screen comes after the list of cards',
    target: 'screen',
    steps: [(it) => it.routeFocused('CardsList'), wait(DRAWN_MS), (it) => it.routeFocused('CardDetail')],
    expected: ['screen'],
  },
  {
    why: 'the link is still looked up',
    target: null,
    steps: [(it) => it.routeFocused('BrowserScreen')],
    expected: ['screen'],
  },
  {
    why: "the card's widget shows its content",
    target: 'widget',
    steps: [() => request(OFFERS), (it) => it.targetReady('widget')],
    expected: ['widget-complete'],
  },
  {
    why: 'the widget never reports',
    target: 'widget',
    steps: [() => request(OFFERS), wait(OVERDUE_MS)],
    expected: ['widget-timeout'],
  },
  {
    why: "another card's widget opens",
    target: 'widget',
    steps: [
      () => request({ ...OFFERS, widgetContext: { cardId: 'c2' } }),
      (it) => it.targetReady('widget'),
      wait(OVERDUE_MS),
    ],
    expected: [],
  },
  {
    why: 'an overlay shows',
    target: 'overlay',
    steps: [(it) => it.targetReady('overlay')],
    expected: ['overlay-complete'],
  },
  { why: 'an overlay never reports', target: 'overlay', steps: [wait(OVERDUE_MS)], expected: ['overlay-timeout'] },
])('uncovers the app when $why', ({ target, focused, steps, expected }) => {
  const { arrival, link } = startLink(target, focused);
  for (const step of steps) step(arrival);
  jest.advanceTimersByTime(DRAWN_MS);
  expect(reasons).toEqual(expected);
  expect(link.active).toBe(expected.length === 0);
});

it('does not uncover the screens of a newer link by the timer of an older one', () => {
  const { arrival, link } = startLink('widget');
  request(OFFERS);
  jest.advanceTimersByTime(1500);
  link.target = 'screen';
  arrival.begin('CardsList');
  jest.advanceTimersByTime(OVERDUE_MS);
  expect(reasons).toEqual([]);
});
