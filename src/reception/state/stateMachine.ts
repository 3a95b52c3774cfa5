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
  isValidTransition,
  type ReceptionFacts,
  type ReceptionPreferences,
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
const missingAt = (step: ReceptionStep, state: ReceptionState) =>
  STEP_REQUIREMENTS[step].filter((fact) => !state[fact]);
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

const NO_PREFERENCES: ReceptionPreferences = { lastSelectedCountry: null, lastCallingCode: null };
/** What clears a record that came to its end may fail, and the same one be found again and again. */
const MAX_RESET_ATTEMPTS = 3;

const freshState = (known?: Partial<ReceptionState>): ReceptionState => ({
  currentStep: ReceptionStep.START,
  userJourney: UserJourney.NEW_USER_STARTUP_CARD,
  completedSteps: [],
  createdAt: Date.now(),
  stateId: generateStateId(),
  ...known,
});

export class ReceptionStateMachine {
  private record: ReceptionState | null = null;
  private resetAttempts = 0;

  constructor(private readonly eventEmitter: EventBus) {}

  /** Goes on with what an earlier run has left, unless it is told where to begin. */
  initialize(initialState?: Partial<ReceptionState>, deferPersist = false): void {
    if (this.record) return;
    const restored = initialState ? null : restoreState();
    this.record = restored ?? freshState(initialState);
    if (!restored) {
      const { isValid, errors } = this.validateState(this.record);
      if (!isValid) log.warn('Initial state validation failed', { errors });
    }
    this.announce(Events.RECEPTION_STATE_INITIALIZED);
    if (!restored && !deferPersist) this.persist();
  }

  /** After a reset the first who asks begins a new one; it is stored with its first change. */
  private get state(): ReceptionState {
    this.record ??= freshState();
    return this.record;
  }

  getCurrentState(): ReceptionState {
    return { ...this.state };
  }

  validateState(state: ReceptionState): { readonly isValid: boolean; readonly errors: readonly string[] } {
    const { currentStep: step, hasStartupCard } = state;
    const errors = missingAt(step, state).map((fact) => `Missing required field for ${step}: ${fact}`);
    if (step === ReceptionStep.CARD_REVEAL && !hasStartupCard) {
      errors.push('Card reveal step requires hasStartupCard to be true');
    }
    return { isValid: errors.length === 0, errors };
  }

  getNextSteps(): readonly ReceptionStep[] {
    return getValidTransitions(this.state.userJourney, this.state.currentStep);
  }

  areRequirementsMet(step: ReceptionStep): boolean {
    return missingAt(step, this.state).length === 0;
  }

  getPreferences(): ReceptionPreferences {
    return this.state.preferences ?? NO_PREFERENCES;
  }

  /** They are no step of onboarding: nothing is checked or told. */
  updatePreferences(preferences: Partial<ReceptionPreferences>): void {
    this.record = { ...this.state, preferences: { ...this.getPreferences(), ...preferences } };
    this.persist();
  }

  transition(step: ReceptionStep, data: ReceptionPatch = {}): ReceptionChange {
    const { currentStep: from, userJourney, completedSteps } = this.state;
    if (from !== ReceptionStep.COMPLETE || step === from) this.resetAttempts = 0;
    else if (this.resetAttempts < MAX_RESET_ATTEMPTS) {
      this.resetAttempts += 1;
      this.startAfresh();
      return refused('Stale COMPLETE state detected and cleared. State reset to START. Please retry transition.');
    } else this.forceFreshState();
    if (step === from) {
      return Object.keys(data).length > 0 ? this.updateState(data) : { success: true, newState: this.state };
    }
    if (!isValidTransition(userJourney, from, step)) {
      const valid = getValidTransitions(userJourney, from);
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
    this.forget();
    this.eventEmitter.emit(Events.RECEPTION_STATE_RESET, {});
  }

  /** The end of an onboarding that came to its goal. Nothing is left for the next start to go on with. */
  forget(): void {
    this.clearInstanceState();
    clearState();
  }

  /** What is stored stays. */
  clearInstanceState(): void {
    this.record = null;
  }

  /** What an onboarding left that came to its end but not to its tidying up. */
  private startAfresh(): void {
    log.warn('Stale COMPLETE state, starting afresh');
    this.forget();
    this.initialize({ currentStep: ReceptionStep.START });
  }

  private forceFreshState(): void {
    log.error('Max reset attempts reached, forcing fresh state');
    this.record = freshState();
    this.resetAttempts = 0;
    this.persist();
    const news = { reason: 'circuit_breaker_triggered', attempts: MAX_RESET_ATTEMPTS };
    this.eventEmitter.emit(Events.RECEPTION_STATE_RESET, news);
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
    const { isValid, errors } = this.validateState(next);
    if (!isValid) return refused('State validation failed', errors);
    this.record = next;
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
