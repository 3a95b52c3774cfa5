/** How a person's name is put together, and what counts as one. */
import { containsCJK } from '@/core/util/text';

/** What a Chinese keyboard adds by mistake. A Japanese name may hold 々, and a blank of full width. */
const CHINESE_PUNCTUATION = /[\u3001-\u3004\u3008-\u3020\u3030\uFF01-\uFF0F\uFF1A-\uFF20\uFF3B-\uFF40\uFF5B-\uFF64]/;

/** Signs, digits and emoji alone are no name. */
export const isValidName = (name: string): boolean => /\p{L}/u.test(name) && !CHINESE_PUNCTUATION.test(name);

interface NameParts {
  givenName?: string | null;
  familyName?: string | null;
  alias?: string | null;
  /** The parts to show, in their order: "familygiven", "given", "aliasfamily", … */
  nameOrder?: string | null;
}

/** Chinese, Japanese and Korean names are written without a blank. */
const join = (name: string, part: string): string =>
  name && !(containsCJK(name) && containsCJK(part)) ? `${name} ${part}` : name + part;

/** Nobody has chosen: the order of the script. */
const usualOrder = ({ givenName, familyName }: NameParts): string =>
  containsCJK(`${familyName ?? ''}${givenName ?? ''}`) ? 'familygiven' : 'givenfamily';

/** As "familygiven", also where a card's form has written "familyName,givenName". */
export const nameOrderOf = (name: NameParts): string =>
  name.nameOrder?.match(/given|family|alias/g)?.join('') || usualOrder(name);

/** The name to show; in the order of its script when none is chosen or the chosen parts are unknown. */
export function getDisplayName({ givenName, familyName, alias, nameOrder }: NameParts): string {
  const parts = new Map([
    ['given', givenName?.trim()],
    ['family', familyName?.trim()],
    ['alias', alias?.trim()],
  ]);
  const inOrder = (order: string): string =>
    (order.match(/given|family|alias/g) ?? []).flatMap((part) => parts.get(part) || []).reduce(join, '');
  return inOrder(nameOrder ?? '') || inOrder(usualOrder({ givenName, familyName })) || inOrder('alias');
}

export const computeFullName = (
  givenName?: string | null,
  familyName?: string | null,
  alias?: string | null,
  displayAs?: string | null,
): string => getDisplayName({ givenName, familyName, alias, nameOrder: displayAs });

const NUMBER = /^\+?[\d\s()-]{5,}$/;

/** What stands for a name in a small circle: the first letters of its first and last words. A phone number has none. */
export function getInitials(name: string): string {
  if (NUMBER.test(name)) return '';
  const letters = name.split(/\s+/).flatMap((word) => /[\p{L}\p{N}]\p{M}*/u.exec(word)?.[0] ?? []);
  return [letters[0], letters.length > 1 ? letters.at(-1) : ''].join('').toLocaleUpperCase();
}
