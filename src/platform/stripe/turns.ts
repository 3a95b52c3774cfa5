import { StripeFailure } from './types';

/** Who hasn't come back from the bank or the wallet by then doesn't keep others from paying. */
const PATIENCE_MS = 300_000;

let last: Promise<unknown> = Promise.resolve();

/** One after the other. Work that nobody ends fails in the end. */
export function inTurn<Answer>(work: () => Promise<Answer>): Promise<Answer> {
  const turn = last.then(() => {
    let timer: ReturnType<typeof setTimeout> | undefined;
    const timeUp = new Promise<never>((_, fail) => {
      const failure = new StripeFailure({ code: 'Timeout', message: 'Nobody has answered' });
      timer = setTimeout(() => fail(failure), PATIENCE_MS);
    });
    return Promise.race([work(), timeUp]).finally(() => clearTimeout(timer));
  });
  last = turn.catch(() => undefined);
  return turn;
}
