import { act, screen } from '@testing-library/react-native';
import { useState } from 'react';
import { View } from 'react-native';
import Animated, { getAnimatedStyle } from 'react-native-reanimated';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { selectIsLocked } from '@/data/store/slices/dnd';
import { store } from '@/data/store/store';
import { standIns } from '@/platform/standIns';
import { tabBarRegistry } from '@/shared/ui/tabBar/tabBarRegistry';
import { draw } from '@/shared/ui/testing/draw';
import { MorphDirection, MorphPhase, type MorphView, morphContext, morphProgress } from './context';
import { MORPH_DND_CONTEXT } from './events';
import { GroundedView } from './GroundedView';
import { getLastMorphEvent, morphSharedState, recordMorphEvent } from './history';
import {
  activateBackwardMorph,
  activateForwardMorph,
  type ForwardMorph,
  followFlight,
  injectBackwardTargetRect,
  landAtOnce,
} from './orchestrator';
import { expectFlight } from './pressed';
import { SharedElementOverlay } from './SharedElementOverlay';
import { landAtTouch } from './steps';
import { useSharedElementSource } from './useSharedElementSource';
import { useSharedElementTarget } from './useSharedElementTarget';

const ROW = { x: 20, y: 500, width: 100, height: 60 };
const OPENED = { x: 0, y: 100, width: 300, height: 180, borderRadius: 18 };

/** Where views stand; tests have no layout. */
const mockPlaces = new Map<unknown, typeof ROW>();
jest.mock('./measureView', () => ({ measureView: (view: unknown) => mockPlaces.get(view) ?? null }));

const mockIsReduced = jest.fn(() => false);
jest.mock('@/shared/ui/motion/reducedMotion', () => ({
  isMotionReduced: () => mockIsReduced(),
  followReducedMotion: () => () => undefined,
}));

const mockLogo = jest.fn((): null => null);
jest.mock('@/shared/ui/logo/AppLogo', () => ({ AppLogo: () => mockLogo() }));

const id = 'card-1';
const element = { elementType: 'logo' } as const;
let row: MorphView;
let card: MorphView;
let showScreen: (name: 'list' | 'card') => void;

function App() {
  const [shown, show] = useState('list');
  showScreen = show;
  return (
    <>
      <Row />
      {shown === 'card' && <Card />}
      <SharedElementOverlay />
    </>
  );
}

function Row() {
  const ref = useSharedElementSource(id);
  row = ref;
  return (
    <View ref={ref}>
      <GroundedView id={id} testID="row" />
    </View>
  );
}

function Card() {
  const { ref, targetAnimatedStyle } = useSharedElementTarget(id);
  card = ref;
  return (
    <View ref={ref}>
      <Animated.View testID="card" style={targetAnimatedStyle} />
    </View>
  );
}

const navigate = jest.fn(() => showScreen('card'));
const goBack = jest.fn(() => showScreen('list'));
const fallback = jest.fn();
const released = jest.fn();

/** Frame by frame, as screens are drawn between them. */
function wait(milliseconds: number): void {
  for (let passed = 0; passed < milliseconds; passed += 16) act(() => jest.advanceTimersByTime(16));
}
const open = (more: Partial<ForwardMorph> = {}) =>
  act(() => activateForwardMorph({ id, element, source: row, borderRadius: 6, targetRect: OPENED, navigate, ...more }));
const back = () =>
  act(() => activateBackwardMorph({ id, element, target: card, borderRadius: 18, navigate: goBack, fallback }));

const opacityOf = (testID: string) => {
  const view = screen.queryByTestId(testID, { includeHiddenElements: true });
  return view && getAnimatedStyle(view).opacity;
};
const seen = () => ['row', 'card', 'morph-ghost'].filter((testID) => opacityOf(testID) === 1);
const isHeld = () => selectIsLocked(MORPH_DND_CONTEXT)(store.getState());

let stopListening: () => void;
beforeEach(() => {
  jest.useFakeTimers();
  jest.clearAllMocks();
  stopListening = globalEventEmitter.on(Events.DND_RELEASED, released, 'test');
  draw(<App />);
  wait(20);
  expect(released).toHaveBeenCalledTimes(1);
  released.mockClear();
  mockPlaces.clear();
  mockPlaces.set(row, ROW);
});
afterEach(() => {
  wait(100);
  stopListening();
  jest.useRealTimers();
});

function openFully() {
  open();
  wait(1500);
  mockPlaces.set(card, OPENED);
}

it('carries a card to the next screen and back, seen once at any moment', () => {
  open();
  expect([seen(), isHeld()]).toEqual([['row'], true]);
  wait(150);
  expect([seen(), navigate.mock.calls.length]).toEqual([['morph-ghost'], 1]);
  wait(1000);
  expect([seen(), isHeld(), released.mock.calls.length]).toEqual([['row', 'card'], false, 1]);

  mockPlaces.set(card, OPENED);
  back();
  wait(200);
  expect([seen(), goBack.mock.calls.length, isHeld()]).toEqual([['morph-ghost'], 1, true]);
  wait(1200);
  expect([seen(), isHeld(), released.mock.calls.length]).toEqual([['row'], false, 2]);
  expect(fallback).not.toHaveBeenCalled();
});

it('turns around in the air, from where it is', () => {
  open();
  wait(220);
  mockPlaces.set(card, OPENED);
  const before = morphProgress.value;
  expect(before).toBeGreaterThan(0.1);
  back();
  wait(16);
  expect(morphContext.value).toMatchObject({ phase: MorphPhase.ANIMATING, direction: MorphDirection.BACKWARD });
  expect(morphProgress.value).toBeCloseTo(1 - before, 0);
  wait(1500);
  expect([seen(), navigate.mock.calls.length, goBack.mock.calls.length]).toEqual([['row'], 1, 1]);
  expect([isHeld(), released.mock.calls.length]).toEqual([false, 1]);
});

it.each([
  { moment: 'before it takes off', after: 0 },
  { moment: 'in the air, before its screen is there', after: 64 },
])('goes home when the person turns back $moment', ({ after }) => {
  open({ mayTurnBack: true });
  wait(after);
  act(() => void standIns.pressBack());
  wait(1500);
  expect([navigate.mock.calls.length, seen(), isHeld()]).toEqual([0, ['row'], false]);
  open({ mayTurnBack: true });
  wait(1500);
  expect([navigate.mock.calls.length, standIns.pressBack()]).toEqual([1, false]);
});

it('lands a card that only swings at home when the list is touched, and the touch counts', () => {
  openFully();
  back();
  wait(200);
  act(landAtTouch);
  expect(seen()).toEqual(['morph-ghost']);
  wait(200);
  expect(seen()).toEqual(['morph-ghost']);
  act(landAtTouch);
  wait(16);
  expect(seen()).toEqual(['row']);
  open();
  wait(150);
  expect([seen(), navigate.mock.calls.length]).toEqual([['morph-ghost'], 2]);
});

it('opens a card by a flight also when it is chosen without a touch while one still swings at home', () => {
  openFully();
  back();
  wait(400);
  expect(seen()).toEqual(['morph-ghost']);
  open();
  wait(150);
  expect([navigate.mock.calls.length, morphContext.value.direction]).toEqual([2, MorphDirection.FORWARD]);
});

it('lets no card fly home to a screen that goes away, but to the next one', () => {
  open();
  wait(200);
  act(landAtOnce);
  expect(seen()).toEqual(['morph-ghost']);
  wait(1500);
  mockPlaces.set(card, OPENED);
  back();
  wait(200);
  act(landAtOnce);
  wait(16);
  expect([seen(), isHeld()]).toEqual([['row'], false]);
});

it('closes the screen before others may lead on, also when the phone is too busy to do so in the air', () => {
  open();
  wait(1200);
  back();
  released.mockClear();
  const flight = { ...morphContext.value, direction: MorphDirection.BACKWARD };
  act(() => {
    followFlight({ ...flight, phase: MorphPhase.ANIMATING });
    followFlight({ ...flight, phase: MorphPhase.IDLE });
  });
  expect(released).toHaveBeenCalledTimes(1);
  expect(goBack.mock.invocationCallOrder[0]).toBeLessThan(released.mock.invocationCallOrder[0] ?? 0);
  wait(1500);
  expect(goBack).toHaveBeenCalledTimes(1);
});

it('waits over a card for where it lands, and grows pale on its way if it is to', () => {
  openFully();
  const flight = { id, element, target: card, borderRadius: 18, navigate: goBack, fallback };
  act(() => activateBackwardMorph({ ...flight, pendingLandingRect: true, targetOpacity: 0.5 }));
  wait(300);
  expect([morphContext.value.phase, seen(), goBack.mock.calls.length]).toEqual([
    MorphPhase.READYING,
    ['row', 'morph-ghost'],
    0,
  ]);
  act(() => injectBackwardTargetRect({ ...ROW, borderRadius: 6 }));
  wait(200);
  expect([goBack.mock.calls.length, Number(opacityOf('morph-ghost')) < 1]).toEqual([1, true]);
  wait(1500);
  expect(seen()).toEqual(['row']);
});

it('says when a flight had to be ended, and remembers what has become of the last ones', () => {
  openFully();
  released.mockClear();
  const flight = { id, element, target: card, borderRadius: 18, navigate: goBack, fallback };
  act(() => activateBackwardMorph({ ...flight, pendingLandingRect: true }));
  wait(1500);
  expect([fallback.mock.calls.length, released.mock.calls[0]?.[0]]).toEqual([
    1,
    { dndContext: MORPH_DND_CONTEXT, timeout: true },
  ]);
  expect(morphSharedState.morphHistory.at(-1)).toMatchObject({ direction: 'backward', phase: 'FAILED' });
  expect(getLastMorphEvent(id)).toMatchObject({ direction: 'backward', phase: 'ANIMATING' });
  expect(getLastMorphEvent(id, 'forward')).toMatchObject({ phase: 'READYING' });
  for (let count = 0; count < 11; count += 1) recordMorphEvent('other', 'forward', false, 'FAILED');
  expect([morphSharedState.morphHistory.length, getLastMorphEvent('other')]).toEqual([10, undefined]);
});

it('ignores a second tap while the card takes off', () => {
  open();
  open();
  wait(1500);
  expect(navigate).toHaveBeenCalledTimes(1);
});

it.each<[string, () => void]>([
  ['whose row is not laid out', () => mockPlaces.clear()],
  ['for a person who wants less motion', () => mockIsReduced.mockReturnValueOnce(true)],
])('opens a card at once %s', (_why, arrange) => {
  arrange();
  open();
  wait(50);
  expect([navigate.mock.calls.length, seen(), isHeld()]).toEqual([1, ['row', 'card'], false]);
});

it('draws the ghost of what is pressed unseen, and forgets it when nothing flies', () => {
  act(() => expectFlight({ cardId: id, element, targetRect: OPENED }));
  expect([opacityOf('morph-ghost'), seen()]).toEqual([0, ['row']]);
  wait(1100);
  expect(opacityOf('morph-ghost')).toBeNull();
});

it('draws no ghost for a person who wants less motion', () => {
  mockIsReduced.mockReturnValueOnce(true);
  act(() => expectFlight({ cardId: id, element, targetRect: OPENED }));
  expect(opacityOf('morph-ghost')).toBeNull();
});

it('opens a card whose ghost cannot be drawn', () => {
  jest.spyOn(console, 'error').mockImplementation(() => undefined);
  mockLogo.mockImplementation(() => {
    throw new Error('No picture');
  });
  act(() => expectFlight({ cardId: id, element, targetRect: OPENED }));
  open();
  wait(100);
  mockLogo.mockReset();
  jest.restoreAllMocks();
  expect([navigate.mock.calls.length, seen(), isHeld()]).toEqual([1, ['row', 'card'], false]);
});

it.each<[string, () => void]>([
  ['there is nowhere to land', () => mockPlaces.delete(row)],
  ['the card was scrolled out of sight', () => mockPlaces.set(card, { ...OPENED, y: -OPENED.height })],
])('closes the screen plainly when %s', (_why, arrange) => {
  openFully();
  arrange();
  back();
  wait(100);
  expect([fallback.mock.calls.length, goBack.mock.calls.length, isHeld()]).toEqual([1, 0, false]);
});

it('takes the tab bar away with a card that lies under it, and gives it back', () => {
  tabBarRegistry.registerHub('list', morphProgress);
  const isBarShown = () => tabBarRegistry.getSnapshot().isVisible;
  open({ chromeBounds: { headerBottom: 80, tabBarTop: 520 } });
  wait(150);
  expect(isBarShown()).toBe(false);
  wait(1350);
  expect(isBarShown()).toBe(true);

  mockPlaces.set(card, OPENED);
  back();
  expect(isBarShown()).toBe(false);
  wait(1500);
  expect(isBarShown()).toBe(true);
});

it('leaves nothing held, hidden or to be opened when the mode ends in mid-flight', () => {
  tabBarRegistry.registerHub('list', morphProgress);
  open({ chromeBounds: { headerBottom: 80, tabBarTop: 520 } });
  screen.unmount();
  wait(3000);
  expect([navigate.mock.calls.length, isHeld(), tabBarRegistry.getSnapshot().isVisible]).toEqual([0, false, true]);
  expect(morphContext.value.phase).toBe(MorphPhase.IDLE);
});

it('lands a card that turns on its edge as soon as it is there, and turns it back when it is called home', () => {
  const angle = () => {
    const ghost = screen.getByTestId('morph-ghost', { includeHiddenElements: true });
    return Number(/rotateY":"([\d.]+)deg/.exec(JSON.stringify(getAnimatedStyle(ghost).transform))?.[1] ?? 0);
  };
  open({ isTurning: true });
  wait(200);
  const onItsWay = angle();
  expect(onItsWay).toBeGreaterThan(10);
  wait(200);
  expect([morphContext.value.phase, seen()]).toEqual([MorphPhase.IDLE, ['row', 'card']]);

  back();
  wait(1000);
  open({ isTurning: true });
  wait(200);
  back();
  wait(150);
  expect(angle()).toBeLessThan(onItsWay);
});
