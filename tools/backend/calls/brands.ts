/** What brands' own servers answer to their pages. */
import type { Handlers } from '../call';

const ANSWERS: Readonly<Record<string, () => object>> = {
  'morrowbean/waiting': () => ({ minutes: 4 + (new Date().getMinutes() % 9) }),
};

export const brandCalls: Handlers = {
  'Brands.api': (call) => {
    const { brand, path, ...fields } = call.fields;
    const known = `${brand}/${path}`;
    const answer = Object.hasOwn(ANSWERS, known) ? ANSWERS[known] : undefined;
    return answer?.() ?? { brand, path, fields, personId: call.identity?.personId ?? null };
  },
};
