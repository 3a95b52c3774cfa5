/** What stamp cards must be like that the app itself makes or changes. Those of the server pass by here. */
import { AppError, Source } from '@/core/errors/appError';
import { REWARD, VALIDATION } from '@/core/errors/codes';
import { readTime } from '@/core/time/readTime';
import { isObject, type PlainObject } from '@/core/util/objects';

const MIN_NAME_LENGTH = 1;
const MAX_NAME_LENGTH = 100;

interface Check {
  readonly field: string;
  readonly isRefused: (data: PlainObject) => boolean;
  readonly message: string;
  readonly code?: string;
}

const OWNERS: readonly Check[] = [
  {
    field: 'personId',
    isRefused: ({ personId }) => !personId,
    message: 'Person ID is required',
    code: VALIDATION.VALIDATION_REQUIRED,
  },
  {
    field: 'masterId',
    isRefused: ({ masterId }) => !masterId,
    message: 'Master ID is required',
    code: VALIDATION.VALIDATION_REQUIRED,
  },
];

const isNameRefused = ({ name }: PlainObject): boolean => {
  if (name === undefined || name === null) return false;
  const length = typeof name === 'string' ? name.trim().length : 0;
  return length < MIN_NAME_LENGTH || length > MAX_NAME_LENGTH;
};

const CONTENT: readonly Check[] = [
  {
    field: 'name',
    isRefused: isNameRefused,
    message: `Reward name must be between ${MIN_NAME_LENGTH} and ${MAX_NAME_LENGTH} characters`,
  },
  {
    field: 'startTime',
    isRefused: ({ startTime, endTime }) => Boolean(startTime && endTime) && !(readTime(startTime) < readTime(endTime)),
    message: 'Start time must be before end time',
  },
];

const IMMUTABLE = ['id', 'createdAt', 'personId', 'masterId'].map(
  (field): Check => ({
    field,
    isRefused: (changes) => field in changes,
    message: `Cannot update immutable field: ${field}`,
  }),
);

/** Throws the first thing that is wrong with a new stamp card. */
export function validateRewardData(data: unknown): void {
  const refusal = isObject(data)
    ? [...OWNERS, ...CONTENT].find(({ isRefused }) => isRefused(data))
    : { message: 'Invalid reward data', code: undefined };
  if (!refusal) return;
  const { message, code = REWARD.REWARD_INVALID_DATA } = refusal;
  throw new AppError({ code, message, source: Source.VALIDATION });
}

/** The first thing that is wrong with a change. */
export function findUpdateError(changes: unknown): { readonly field: string; readonly message: string } | undefined {
  if (!isObject(changes)) return { field: 'general', message: 'Invalid update data' };
  const refusal = [...IMMUTABLE, ...CONTENT].find(({ isRefused }) => isRefused(changes));
  return refusal && { field: refusal.field, message: refusal.message };
}
