import { act } from '@testing-library/react-native';
import { useRef } from 'react';
import { View } from 'react-native';
import { useAnimatedRef } from 'react-native-reanimated';
import type { CardFaceData } from '@/cards/CardFront';
import { CARD_GHOST } from '@/cards/presentation/CardGhost';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import type { MorphView } from '@/shared/ui/morph/context';
import { activateForwardMorph } from '@/shared/ui/morph/orchestrator';
import { SharedElementOverlay } from '@/shared/ui/morph/SharedElementOverlay';
import { draw } from '@/shared/ui/testing/draw';
import { type MorphHandoffResult, useMorphHandoff } from './useMorphHandoff';

const PLACE = { x: 20, y: 60, width: 200, height: 125 };
const TARGET = { x: 0, y: 100, width: 300, height: 180, borderRadius: 18 };
const FACE: CardFaceData = { id: 'program', image: { irregularShape: false, transparency: false, fitMode: 'contain' } };

let mockPlace: typeof PLACE | null = PLACE;
jest.mock('@/shared/ui/morph/measureView', () => ({ measureView: () => mockPlace }));
const mockIsReduced = jest.fn(() => false);
jest.mock('@/shared/ui/motion/reducedMotion', () => ({
  isMotionReduced: () => mockIsReduced(),
  followReducedMotion: () => () => undefined,
}));

const told = jest.fn();
let handoff: MorphHandoffResult;
let card: MorphView;

function Form({ cardData }: { readonly cardData?: CardFaceData }) {
  const cardRef = useAnimatedRef<View>();
  card = cardRef;
  const { current: dissolving } = useRef([]);
  handoff = useMorphHandoff({
    ...{ masterId: 'm', cardData, cardRef, cardScale: 0.85, sourceRadius: 12, targetRect: TARGET, dissolving },
    onComplete: (cardId) => told('card', cardId),
    onDismiss: () => told('gone'),
  });
  return <View ref={cardRef} />;
}

const show = (cardData?: CardFaceData) =>
  draw(
    <>
      <Form cardData={cardData} />
      <SharedElementOverlay faces={CARD_GHOST} />
    </>,
  );
function wait(milliseconds: number): void {
  for (let passed = 0; passed < milliseconds; passed += 16) act(() => jest.advanceTimersByTime(16));
}
const succeed = () => act(() => handoff.handleFormSuccess('card'));

let stop: () => void;
beforeEach(() => {
  jest.useFakeTimers();
  told.mockClear();
  mockPlace = PLACE;
  mockIsReduced.mockReturnValue(false);
  stop = globalEventEmitter.on(Events.UI_MORPH_COMPLETED, ({ cardId }) => told('over', cardId));
});
afterEach(() => {
  wait(100);
  stop();
  jest.useRealTimers();
});

const ALL = [['card', 'card'], ['gone'], ['over', 'card']];

it('opens the card when it takes off, and ends once when it has landed', () => {
  show(FACE);
  succeed();
  succeed();
  expect(handoff.formTickVisible).toBe(true);
  wait(200);
  expect(told).not.toHaveBeenCalled();
  wait(250);
  expect(told.mock.calls).toEqual([['card', 'card']]);
  wait(6000);
  expect(told.mock.calls).toEqual(ALL);
});

it.each<[string, () => void, CardFaceData | undefined]>([
  ['nobody knows what the card looks like', () => undefined, undefined],
  ['the person wants less motion', () => mockIsReduced.mockReturnValue(true), FACE],
  [
    'the card has no place on the screen',
    () => {
      mockPlace = null;
    },
    FACE,
  ],
])('ends all the same when %s', (_, given, face) => {
  given();
  show(face);
  succeed();
  wait(500);
  expect(told.mock.calls).toEqual(ALL);
});

it('ends all the same when another flight is on its way', () => {
  show(FACE);
  const element = { elementType: 'logo' } as const;
  const other = { id: 'other', element, source: card, borderRadius: 0, targetRect: TARGET, navigate: jest.fn() };
  succeed();
  wait(230);
  act(() => activateForwardMorph(other));
  wait(6000);
  expect(told.mock.calls).toEqual(ALL);
});
