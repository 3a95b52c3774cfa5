/** What messages must be like that the app itself makes or changes. Those of the server pass by here. */
import { readTime } from '@/core/time/readTime';
import { isGiven, isObject, type PlainObject } from '@/core/util/objects';
import { MessageKind } from '@/data/records/message';
import type { ValidationEntry } from '@/data/repositoryBase/errors';
import { MESSAGE_CONSTANTS, MessageError } from './messageError';

const { ERRORS, VALIDATION } = MESSAGE_CONSTANTS;
const { MAX_SUBJECT_LENGTH, MAX_PREVIEW_LENGTH } = VALIDATION;

const isLongerThan = (value: unknown, most: number): boolean =>
  isGiven(value) && !(typeof value === 'string' && value.length <= most);

type Check = readonly [field: string, isRefused: (data: PlainObject) => boolean, message: string];

const CONTENT: readonly Check[] = [
  [
    'subject',
    ({ subject }) => isLongerThan(subject, MAX_SUBJECT_LENGTH),
    `Subject must be a string with max ${MAX_SUBJECT_LENGTH} characters`,
  ],
  [
    'preview',
    ({ preview }) => isLongerThan(preview, MAX_PREVIEW_LENGTH),
    `Preview must be less than ${MAX_PREVIEW_LENGTH} characters`,
  ],
  [
    'activeTime',
    ({ activeTime, purgeTime }) => Boolean(activeTime && purgeTime) && !(readTime(activeTime) < readTime(purgeTime)),
    'Active time must be before purge time',
  ],
];

const isPersonal = ({ kind = MessageKind.MESSAGE }: PlainObject): boolean =>
  kind === MessageKind.MESSAGE || kind === MessageKind.RECEIPT;

const WHOLE: readonly Check[] = [
  ['personId', (data) => isPersonal(data) && !data.personId, 'Person ID is required for personal messages'],
  ['templateId', ({ templateId }) => !templateId, 'Template ID is required'],
  ['subject', ({ subject }) => !isGiven(subject), 'Subject field is required (can be empty string)'],
  ...['sender', 'cover', 'body', 'globalize', 'when'].map((part): Check => {
    const name = part.charAt(0).toUpperCase() + part.slice(1);
    return [part, (data) => !isGiven(data[part]), `${name} object is required`];
  }),
  ...CONTENT,
];

const IMMUTABLE = ['id', 'createdAt', 'personId', 'templateId'].map(
  (field): Check => [field, (changes) => field in changes, `Cannot update immutable field: ${field}`],
);

/** Throws the first thing that is wrong with a new message. */
export function validateMessageData(data: unknown): void {
  const refusal = isObject(data) ? WHOLE.find(([, isRefused]) => isRefused(data))?.[2] : 'Invalid message data';
  if (refusal) throw new MessageError(refusal, ERRORS.INVALID_DATA);
}

/** All that is wrong with a change. */
export function findUpdateErrors(changes: unknown): ValidationEntry[] {
  const code = ERRORS.INVALID_DATA;
  if (!isObject(changes)) return [{ field: 'changes', message: 'Invalid update data', code }];
  return [...IMMUTABLE, ...CONTENT]
    .filter(([, isRefused]) => isRefused(changes))
    .map(([field, , message]) => ({ field, message, code }));
}
