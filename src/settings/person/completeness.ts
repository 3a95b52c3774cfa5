import type { Person } from '@/data/records/person/person';

type Rated = Partial<Pick<Person, 'givenName' | 'emailList' | 'phoneList' | 'gender' | 'dateList' | 'addressList'>>;

const POINTS: ReadonlyArray<readonly [points: number, isThere: (person: Rated) => boolean]> = [
  [40, ({ givenName }) => Boolean(givenName?.trim())],
  [15, ({ emailList }) => Boolean(emailList?.length)],
  [15, ({ phoneList }) => Boolean(phoneList?.length)],
  [10, ({ gender }) => typeof gender === 'string'],
  [10, ({ dateList }) => Boolean(dateList?.some(({ name }) => name === 'birth'))],
  [10, ({ addressList }) => Boolean(addressList?.length)],
];
const POINTS_FOR_CONTEXT = 5;

/** How much is known of a person, from 0 to 100. */
export function scoreCompleteness(person: Rated, hasActiveContext: boolean): number {
  const earned = POINTS.map(([points, isThere]) => (isThere(person) ? points : 0));
  const sum = earned.reduce<number>((total, points) => total + points, hasActiveContext ? POINTS_FOR_CONTEXT : 0);
  return Math.min(sum, 100);
}

const FIELDS = ['givenName', 'emailList', 'phoneList', 'addressList', 'dateList', 'tags'];

export const isCompletenessAffected = (changes: object): boolean => FIELDS.some((field) => field in changes);
