import type { Way } from './refusals';

const answer = async () => 'granted' as const;

/** Only Android asks before an app talks to a device that is already paired. */
export const bluetooth: Way = { check: answer, request: answer };
