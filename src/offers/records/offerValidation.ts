/** What offers must be like that the app itself makes or changes. Those of the server pass by here. */
import { isValidBarcodeType } from '@/core/barcodes/barcodeTypes';
import { readTime } from '@/core/time/readTime';
import { getValue, isObject, type PlainObject } from '@/core/util/objects';
import { isValidOfferKind } from '@/data/records/offers/offer';
import { isValidOfferState } from '@/data/records/offers/offerState';
import { DiscountKind } from '@/data/records/offers/offerVocabulary';
import type { ValidationEntry } from '@/data/repositoryBase/errors';
import { OFFER_CONSTANTS, OfferError } from './offerError';

const isBlank = (value: unknown): boolean => !(typeof value === 'string' && value.trim());
const isWrong = (value: unknown, isValid: (value: unknown) => boolean): boolean => Boolean(value) && !isValid(value);
const isDiscountKind = (kind: unknown): boolean => (Object.values(DiscountKind) as unknown[]).includes(kind);
const isBackwards = ({ startTime, endTime }: PlainObject): boolean =>
  Boolean(startTime && endTime) && !(readTime(startTime) < readTime(endTime));
const isWholePriceExceeded = (input: PlainObject): boolean =>
  getValue(input, 'discount.kind') === DiscountKind.PERCENTAGE && Number(getValue(input, 'discount.value')) > 1;

type Check = readonly [field: string, isRefused: (input: PlainObject) => boolean, message: string];

const required = (field: string): Check => [field, (input) => isBlank(input[field]), `${field} is required`];

const CHECKS: Readonly<Record<string, readonly Check[]>> = {
  REQUIRED_FIELD: ['masterId', 'personId', 'cardId', 'title', 'description'].map(required),
  INVALID_ENUM: [
    ['kind', ({ kind }) => isWrong(kind, isValidOfferKind), 'Invalid kind: '],
    ['state', ({ state }) => isWrong(state, isValidOfferState), 'Invalid state: '],
    ['discount.kind', (input) => isWrong(getValue(input, 'discount.kind'), isDiscountKind), 'Invalid discount kind: '],
  ],
  INVALID_DATE_RANGE: [['dates', isBackwards, 'startTime must be before endTime']],
  INVALID_VALUE: [
    ['discount.value', (input) => Number(getValue(input, 'discount.value')) < 0, 'Discount value cannot be negative'],
    ['discount.value', isWholePriceExceeded, 'Percentage discount must be <= 1'],
  ],
};

/** All that is wrong with what a new offer is to be made of, at once. */
export function validateOfferInput(input: PlainObject): { isValid: boolean; errors: ValidationEntry[] } {
  const errors = Object.entries(CHECKS).flatMap(([code, checks]) =>
    checks
      .filter(([, isRefused]) => isRefused(input))
      .map(([field, , message]) => {
        const value = code === 'REQUIRED_FIELD' ? undefined : getValue(input, field);
        return { field, message: message.endsWith(' ') ? message + value : message, code, value };
      }),
  );
  return { isValid: errors.length === 0, errors };
}

function refuse(message: string): never {
  throw new OfferError(message, OFFER_CONSTANTS.ERRORS.INVALID_DATA);
}

/** Throws the first thing that is wrong with a new record. */
export function validateOfferData(data: unknown): void {
  if (!isObject(data)) refuse('Invalid offer data');
  const { masterId, personId, cardId, kind, state, barcodeType } = data;
  if (isBlank(masterId)) refuse('Master ID is required');
  if (isBlank(personId)) refuse('Person ID is required');
  if (cardId !== undefined && isBlank(cardId)) refuse('Invalid card ID');
  if (kind !== undefined && !isValidOfferKind(kind)) refuse(`Invalid kind: ${kind}`);
  if (state !== undefined && !isValidOfferState(state)) refuse(`Invalid state: ${state}`);
  if (isWrong(barcodeType, (type) => isValidBarcodeType(String(type)))) refuse(`Invalid barcode type: ${barcodeType}`);
}

const IMMUTABLE = ['id', 'cardId', 'masterId', 'createdAt'];

/** Nothing moves an offer to another card. */
export function validateOfferUpdates(changes: unknown): void {
  if (!isObject(changes)) refuse('Invalid update data');
  const field = IMMUTABLE.find((name) => name in changes);
  if (field) refuse(`Cannot update immutable field: ${field}`);
}
