import { getInitials } from './names';

/** Short texts that tell several names apart, one for each; none where the initials don't. */
export function createInitialsFromDisplays(displayNames: readonly string[]): Array<string | undefined> {
  const initials = displayNames.map(getInitials);
  return initials.map((text) => (text && initials.filter((other) => other === text).length === 1 ? text : undefined));
}
