/**
 * Where a person stands in onboarding, and what is known by now.
 *
 * Every change is stored at once, so that an onboarding which the system ends goes on at the same
 * step. A change that the step or the journey doesn't allow is refused, and all stays as it was.
 * The sign-in's token is not among it: this store is a plain one.
 */
import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { MMKV_INSTANCE_IDS } from '@/core/storage/catalogue';
import { openStore } from '@/core/storage/stores';
import { generateId } from '@/core/util/ids';
import { isObject } from '@/core/util/objects';
import {
  getValidTransitions,
  isReceptionStep,
  type ReceptionFacts,
  type ReceptionState,
  ReceptionStep,
  STEP_REQUIREMENTS,
  UserJourney,
} from './steps';

/** Signing out deletes it by this name, too. */
const STORAGE_KEY = 'reception-state';

/** A fact that is given without a value is forgotten. */
export type ReceptionPatch = { readonly [Fact in keyof ReceptionFacts]?: ReceptionFacts[Fact] | undefined };

export type ReceptionChange =
  | { readonly success: true; readonly newState: ReceptionState }
  | { readonly success: false; readonly error: string; readonly validationErrors?: readonly string[] };

const log = logger('ReceptionStateMachine');
const store = () => openStore(MMKV_INSTANCE_IDS.RECEPTION);
const generateStateId = (): string => `reception-${generateId()}`;
const refused = (error: string, validationErrors?: readonly string[]): ReceptionChange => ({
  success: false,
  error,
  ...(validationErrors && { validationErrors }),
});

/** What this version can go on with; a step that it doesn't know would leave no way out. */
const isState = (value: unknown): value is ReceptionState => isObject(value) && isReceptionStep(value.currentStep);

function clearState(): void {
  try {
    store().delete(STORAGE_KEY);
  } catch (cause) {
    log.error('Failed to clear state', cause);
  }
}

/** The record that an earlier run has left. */
export function restoreState(): ReceptionState | null {
  const text = store().getString(STORAGE_KEY);
  if (!text) return null;
  try {
    const stored: unknown = JSON.parse(text);
    if (isState(stored)) {
      return { ...stored, completedSteps: Array.isArray(stored.completedSteps) ? stored.completedSteps : [] };
    }
    log.warn('Stored state is none that this version knows');
  } catch (cause) {
    log.error('Failed to parse stored state', cause);
  }
  clearState();
  return null;
}

const freshState = (): ReceptionState => ({
  currentStep: ReceptionStep.START,
  userJourney: UserJourney.NEW_USER_STARTUP_CARD,
  completedSteps: [],
  createdAt: Date.now(),
  stateId: generateStateId(),
});

const validate = (state: ReceptionState): string[] =>
  STEP_REQUIREMENTS[state.currentStep]
    .filter((fact) => !state[fact])
    .map((fact) => `Missing required field for ${state.currentStep}: ${fact}`);

export class ReceptionStateMachine {
  private state: ReceptionState;

  constructor(private readonly eventEmitter: EventBus) {
    const restored = restoreState();
    this.state = restored ?? freshState();
    if (!restored) this.persist();
    this.announce(Events.RECEPTION_STATE_INITIALIZED);
  }

  getCurrentState(): ReceptionState {
    return { ...this.state };
  }

  transition(step: ReceptionStep, data: ReceptionPatch = {}): ReceptionChange {
    const { currentStep: from, userJourney, completedSteps } = this.state;
    if (from === ReceptionStep.COMPLETE && step !== from) {
      this.startAfresh();
      return refused('Stale COMPLETE state detected and cleared. State reset to START. Please retry transition.');
    }
    if (step === from) {
      return Object.keys(data).length > 0 ? this.updateState(data) : { success: true, newState: this.state };
    }
    const valid = getValidTransitions(userJourney, from);
    if (!valid.includes(step)) {
      return refused(`Invalid transition from ${from} to ${step}. Valid transitions: ${valid.join(', ')}`);
    }
    const change = this.adopt({ ...data, currentStep: step, completedSteps: [...completedSteps, from] });
    if (change.success) {
      const { userJourney: journey, stateId } = this.state;
      this.eventEmitter.emit(Events.RECEPTION_STATE_TRANSITION, { from, to: step, journey, stateId });
    }
    return change;
  }

  updateState(patch: ReceptionPatch): ReceptionChange {
    if (this.state.currentStep === ReceptionStep.COMPLETE) {
      this.startAfresh();
      return refused('Cannot update COMPLETE state. State machine has been reset. Please retry.');
    }
    const change = this.adopt(patch);
    if (change.success) this.announce(Events.RECEPTION_STATE_UPDATED);
    return change;
  }

  /** Back to the first step, with nothing known. */
  reset(): void {
    this.state = freshState();
    clearState();
    this.eventEmitter.emit(Events.RECEPTION_STATE_RESET, {});
  }

  /** The end of an onboarding that came to its goal. Nothing is left for the next start to go on with. */
  forget(): void {
    this.state = freshState();
    clearState();
  }

  /** What an onboarding left that came to its end but not to its tidying up. */
  private startAfresh(): void {
    log.warn('Stale COMPLETE state, starting afresh');
    this.state = freshState();
    this.persist();
    this.announce(Events.RECEPTION_STATE_INITIALIZED);
  }

  private adopt(
    patch: Partial<{ [Member in keyof ReceptionState]: ReceptionState[Member] | undefined }>,
  ): ReceptionChange {
    const next = Object.fromEntries(
      Object.entries({ ...this.state, ...patch, createdAt: Date.now(), stateId: generateStateId() }).filter(
        ([, value]) => value !== undefined,
      ),
    );
    if (!isState(next)) return refused('State validation failed');
    const errors = validate(next);
    if (errors.length > 0) return refused('State validation failed', errors);
    this.state = next;
    this.persist();
    return { success: true, newState: next };
  }

  private persist(): void {
    try {
      store().set(STORAGE_KEY, JSON.stringify(this.state));
    } catch (cause) {
      log.error('Failed to persist state', cause);
    }
  }

  private announce(event: string): void {
    const { currentStep: step, userJourney: journey, stateId } = this.state;
    this.eventEmitter.emit(event, { step, journey, stateId });
  }
}
