/**
 * Where the card of an opened screen stands, and what may show around it. An action that changes nothing
 * answers the very same state, so that nothing is drawn again.
 */

import { StepType } from '@/data/records/cards/cardMaster';
import { type MorphContext, MorphDirection, MorphPhase } from '@/shared/ui/morph/context';

type Orientation = 'portrait' | 'landscape';

export interface CardDetailState {
  readonly morph: {
    /** "leaving" is final: the screen closes. */
    readonly kind: 'entering' | 'idle' | 'leaving';
    /** What belongs to the opened card is drawn from then on; never when the card turns back on its way. */
    readonly hasLanded: boolean;
  };
  readonly attrs: {
    readonly orientation: Orientation;
    readonly flipped: boolean;
    /** The person keeps the card as it lies, however the phone is turned. */
    readonly manualLock: boolean;
    /** The card has been turned over on this visit, by itself or by the person. */
    readonly autoFlipped: boolean;
    readonly barcodeReady: boolean;
    readonly widgetsReady: boolean;
  };
}

export type CardDetailAction =
  | { readonly type: 'MORPH_LANDED' | 'FORWARD_MORPH_ABORTED' | 'BACK_REQUESTED' | 'MANUAL_LOCK_TOGGLED' | 'RESYNC' }
  | { readonly type: 'WIDGETS_READY' | 'BARCODE_READY' | 'AUTO_FLIPPED' }
  | { readonly type: 'FLIP_CHANGED'; readonly flipped: boolean }
  | { readonly type: 'ORIENTATION_CHANGED'; readonly orientation: Orientation };

/** A way back that takes longer ends without a flight. */
export const STUCK_THRESHOLD_MS = 1500;

export function initialState(
  flight: Pick<MorphContext, 'phase' | 'cardId' | 'direction'>,
  cardId: string,
  orientation: Orientation = 'portrait',
): CardDetailState {
  const isArriving =
    flight.phase !== MorphPhase.IDLE && flight.cardId === cardId && flight.direction === MorphDirection.FORWARD;
  return {
    morph: { kind: isArriving ? 'entering' : 'idle', hasLanded: !isArriving },
    attrs: {
      orientation,
      flipped: false,
      manualLock: false,
      autoFlipped: false,
      barcodeReady: false,
      widgetsReady: false,
    },
  };
}

const moveTo = (state: CardDetailState, kind: CardDetailState['morph']['kind']): CardDetailState =>
  state.morph.kind === kind
    ? state
    : { ...state, morph: { kind, hasLanded: state.morph.hasLanded || kind === 'idle' } };

function note<Name extends keyof CardDetailState['attrs']>(
  state: CardDetailState,
  name: Name,
  value: CardDetailState['attrs'][Name],
): CardDetailState {
  return state.attrs[name] === value ? state : { ...state, attrs: { ...state.attrs, [name]: value } };
}

export function reducer(state: CardDetailState, action: CardDetailAction): CardDetailState {
  switch (action.type) {
    case 'MORPH_LANDED':
    case 'FORWARD_MORPH_ABORTED':
      return state.morph.kind === 'entering' ? moveTo(state, 'idle') : state;
    case 'BACK_REQUESTED':
      return moveTo(state, 'leaving');
    case 'WIDGETS_READY':
      return note(state, 'widgetsReady', true);
    case 'BARCODE_READY':
      return note(state, 'barcodeReady', true);
    case 'AUTO_FLIPPED':
      return note(state, 'autoFlipped', true);
    case 'FLIP_CHANGED':
      return note(state, 'flipped', action.flipped);
    case 'MANUAL_LOCK_TOGGLED':
      return note(state, 'manualLock', !state.attrs.manualLock);
    case 'ORIENTATION_CHANGED':
      return note(state, 'orientation', action.orientation);
    default:
      return state;
  }
}

/** A card with a step ahead has nothing on its back yet; one that is used up still shows its number. */
export const hasBack = (step: StepType): boolean => step === StepType.DONE || step === StepType.EXPENDED;

export const showWidgetArea = ({ attrs }: CardDetailState): boolean => attrs.orientation === 'portrait';

export const isToolbarVisible = (state: CardDetailState): boolean => showWidgetArea(state) && state.attrs.widgetsReady;

export const showBottomWidgets = ({ morph }: CardDetailState): boolean => morph.hasLanded;

export const canFlip = ({ morph }: CardDetailState, step: StepType, isInFront: boolean): boolean =>
  morph.kind === 'idle' && isInFront && hasBack(step);

export const canAutoFlip = ({ morph, attrs }: CardDetailState, isWanted: boolean): boolean =>
  morph.kind === 'idle' && isWanted && !attrs.autoFlipped;

export const shouldForcePortrait = ({ morph }: CardDetailState, step: StepType): boolean =>
  morph.kind === 'leaving' || step !== StepType.DONE;

/** The card turns with the phone. */
export const allowRotation = (state: CardDetailState, step: StepType, isInFront: boolean): boolean =>
  isInFront && !state.attrs.manualLock && !shouldForcePortrait(state, step);

export const isManualLandscapeLocked = ({ attrs }: CardDetailState): boolean =>
  attrs.manualLock && attrs.orientation === 'landscape';

type LockReason = 'entering' | 'leaving' | 'obscured' | 'paused' | 'manual';

/** Why the card stays as it is; empty for one that is free. */
export function lockReasons(
  { morph, attrs }: CardDetailState,
  { isObscured, isAppPaused } = { isObscured: false, isAppPaused: false },
): readonly LockReason[] {
  const reasons: ReadonlyArray<LockReason | false> = [
    morph.kind !== 'idle' && morph.kind,
    isObscured && 'obscured',
    isAppPaused && 'paused',
    attrs.manualLock && 'manual',
  ];
  return reasons.filter((reason) => reason !== false);
}
