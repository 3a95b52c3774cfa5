import { StepType } from '@/data/records/cards/cardMaster';
import { INITIAL_CONTEXT, MorphDirection, MorphPhase } from '@/shared/ui/morph/context';
import {
  allowRotation,
  type CardDetailAction,
  type CardDetailState,
  canAutoFlip,
  canFlip,
  initialState,
  isToolbarVisible,
  lockReasons,
  reducer,
  shouldForcePortrait,
  showBottomWidgets,
} from './state';

const flight = { ...INITIAL_CONTEXT, phase: MorphPhase.ANIMATING, direction: MorphDirection.FORWARD, cardId: 'a' };
const after = (
  state: CardDetailState,
  ...types: ReadonlyArray<Exclude<CardDetailAction['type'], 'ORIENTATION_CHANGED' | 'FLIP_CHANGED'>>
) => types.reduce((current, type) => reducer(current, { type }), state);
const arriving = initialState(flight, 'a');
const settled = initialState(INITIAL_CONTEXT, 'a');
const lying = reducer(settled, { type: 'ORIENTATION_CHANGED', orientation: 'landscape' });

it.each([
  { of: 'a flight to this card', context: flight, kind: 'entering' },
  { of: 'a flight to another card', context: { ...flight, cardId: 'b' }, kind: 'idle' },
  { of: 'this card flying home', context: { ...flight, direction: MorphDirection.BACKWARD }, kind: 'idle' },
  { of: 'a flight that is over', context: { ...flight, phase: MorphPhase.IDLE }, kind: 'idle' },
])('begins as $kind during $of', ({ context, kind }) => {
  expect(initialState(context, 'a').morph.kind).toBe(kind);
});

it('lands once, and never stays when the way back was asked for', () => {
  expect(after(arriving, 'MORPH_LANDED').morph.kind).toBe('idle');
  expect(after(arriving, 'BACK_REQUESTED', 'MORPH_LANDED').morph).toEqual({ kind: 'leaving', hasLanded: false });
});

it.each<CardDetailAction>([
  { type: 'MORPH_LANDED' },
  { type: 'WIDGETS_READY' },
  { type: 'BARCODE_READY' },
  { type: 'AUTO_FLIPPED' },
  { type: 'ORIENTATION_CHANGED', orientation: 'landscape' },
  { type: 'FLIP_CHANGED', flipped: true },
  { type: 'RESYNC' },
  { type: 'FORWARD_MORPH_ABORTED' },
  { type: 'BACK_REQUESTED' },
])('answers the same state to a second $type', (action) => {
  const state = reducer(settled, action);
  expect(reducer(state, action)).toBe(state);
});

it.each([
  { state: 'arriving', at: arriving, step: StepType.DONE, flips: false, turns: true, upright: false },
  { state: 'settled', at: settled, step: StepType.DONE, flips: true, turns: true, upright: false },
  { state: 'used up', at: settled, step: StepType.EXPENDED, flips: true, turns: false, upright: true },
  { state: 'to be registered', at: settled, step: StepType.REGISTER, flips: false, turns: false, upright: true },
  {
    state: 'leaving',
    at: after(settled, 'BACK_REQUESTED'),
    step: StepType.DONE,
    flips: false,
    turns: false,
    upright: true,
  },
  {
    state: 'locked as it lies',
    at: after(lying, 'MANUAL_LOCK_TOGGLED'),
    step: StepType.DONE,
    flips: true,
    turns: false,
    upright: false,
  },
])('lets a card that is $state flip: $flips, turn with the phone: $turns', ({ at, step, flips, turns, upright }) => {
  expect([canFlip(at, step, true), allowRotation(at, step, true), shouldForcePortrait(at, step)]).toEqual([
    flips,
    turns,
    upright,
  ]);
  expect([canFlip(at, step, false), allowRotation(at, step, false)]).toEqual([false, false]);
});

it('names all that holds a card where it is', () => {
  const locked = after(lying, 'MANUAL_LOCK_TOGGLED');
  expect([settled, locked, after(locked, 'MANUAL_LOCK_TOGGLED')].map((state) => lockReasons(state))).toEqual([
    [],
    ['manual'],
    [],
  ]);
  const leaving = after(locked, 'BACK_REQUESTED');
  expect(lockReasons(leaving, { isObscured: false, isAppPaused: true })).toEqual(['leaving', 'paused', 'manual']);
  expect([arriving, leaving].map(showBottomWidgets)).toEqual([false, true]);
});

it('turns by itself once a visit, after the landing', () => {
  expect([arriving, settled, after(settled, 'AUTO_FLIPPED')].map((state) => canAutoFlip(state, true))).toEqual([
    false,
    true,
    false,
  ]);
});

it('shows the toolbar beside an upright card whose widgets are known', () => {
  expect([settled, after(settled, 'WIDGETS_READY'), after(lying, 'WIDGETS_READY')].map(isToolbarVisible)).toEqual([
    false,
    true,
    false,
  ]);
});
