/** What a card master must look like, and what is said when one doesn't. */
import { isObject } from '@/core/util/objects';
import { CardMasterState } from '@/data/records/cards/cardMaster';
import type { ValidationEntry } from '@/data/repositoryBase/errors';
import { FeatureError } from '@/data/repositoryBase/featureError';
import type { Values } from '@/data/repositoryBase/modelRepository';

export const CARDMASTER_CONSTANTS = {
  ERRORS: {
    NOT_FOUND: 'CARDMASTER_NOT_FOUND',
    INVALID_DATA: 'INVALID_CARDMASTER_DATA',
    QUERY_FAILED: 'CARDMASTER_QUERY_FAILED',
    INVALID_STATE: 'INVALID_CARDMASTER_STATE',
    INVALID_PRIORITY: 'INVALID_CARDMASTER_PRIORITY',
  },
  DEFAULTS: { STATE: CardMasterState.ACTIVE, VISIBLE: true, PRIORITY: 0 },
  /** Both ends count; the name is measured without the blanks around it. */
  VALIDATION: { MIN_NAME_LENGTH: 1, MAX_NAME_LENGTH: 128, MIN_PRIORITY: 0, MAX_PRIORITY: 1000 },
} as const;

export class CardMasterError extends FeatureError {
  override readonly name = 'CardMasterError';
}

const { ERRORS, VALIDATION } = CARDMASTER_CONSTANTS;
const STATES: readonly unknown[] = Object.values(CardMasterState);

const isWithin = (value: unknown, least: number, most: number): boolean =>
  typeof value === 'number' && value >= least && value <= most;
const isName = (name: unknown): boolean =>
  typeof name === 'string' && isWithin(name.trim().length, VALIDATION.MIN_NAME_LENGTH, VALIDATION.MAX_NAME_LENGTH);

interface Rule {
  accepts: (value: unknown) => boolean;
  message: (value: unknown) => string;
  code: string;
}

const STATE: Rule = {
  accepts: (state) => STATES.includes(state),
  message: (state) => `Invalid state: ${state}. Valid states: ${STATES.join(', ')}`,
  code: ERRORS.INVALID_STATE,
};

/** By field; what is not given keeps to the rules already. */
const RULES: Readonly<Record<string, Rule>> = {
  name: {
    accepts: isName,
    message: () =>
      `CardMaster name must be between ${VALIDATION.MIN_NAME_LENGTH} and ${VALIDATION.MAX_NAME_LENGTH} characters`,
    code: ERRORS.INVALID_DATA,
  },
  priority: {
    accepts: (priority) => isWithin(priority, VALIDATION.MIN_PRIORITY, VALIDATION.MAX_PRIORITY),
    message: () => `Priority must be between ${VALIDATION.MIN_PRIORITY} and ${VALIDATION.MAX_PRIORITY}`,
    code: ERRORS.INVALID_PRIORITY,
  },
  state: STATE,
};

export function validateState(state: unknown): void {
  const { accepts, message, code } = STATE;
  if (!accepts(state)) throw new CardMasterError(message(state), code);
}

/** Of a new card master. */
export function validateCardMasterData(data: unknown): void {
  if (!isObject(data)) throw new CardMasterError('Invalid CardMaster data', ERRORS.INVALID_DATA);
  if (data.name === undefined || data.name === null) {
    throw new CardMasterError(`CardMaster name is required ${data.id}`, ERRORS.INVALID_DATA);
  }
  const [fault] = findCardMasterFaults(data);
  if (fault) throw new CardMasterError(fault.message, fault.code);
}

/** A card master can come without its merchant, but not lose it. */
export function findMerchantFaults({ merchantId: value }: Values): ValidationEntry[] {
  if (value === undefined || (typeof value === 'string' && value.trim())) return [];
  const message = 'CardMaster merchantId must be a non-empty string';
  return [{ field: 'merchantId', message, code: ERRORS.INVALID_DATA, value }];
}

export function findCardMasterFaults(data: Values): ValidationEntry[] {
  return Object.entries(RULES).flatMap(([field, { accepts, message, code }]) => {
    const value = data[field];
    return value === undefined || accepts(value) ? [] : { field, message: message(value), code, value };
  });
}
