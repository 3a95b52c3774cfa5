/**
 * Answers a repeated request with the first one's answer, so that a retry does nothing twice. It belongs to whoever
 * asked first; a day later an equal request is another one.
 */
import { ApiFailure } from './failure';

const KEPT_MS = 24 * 60 * 60_000;

interface Entry {
  content: string;
  answer: Promise<unknown>;
  until: number;
}

/** A refusal is an answer. A crash is none, nor is "later", and the next try deserves a real one. */
const isDecided = (cause: unknown): boolean =>
  cause instanceof ApiFailure && cause.status < 500 && cause.status !== 408 && cause.status !== 429;

export class IdempotentWork {
  private readonly entries = new Map<string, Entry>();

  async run(key: string, content: string, work: () => Promise<unknown>): Promise<unknown> {
    this.forgetOld();
    const known = this.entries.get(key);
    if (known) {
      if (known.content !== content) throw new ApiFailure(422, 'request_validation_error', 'Idempotency key reused');
      return known.answer;
    }
    const answer = work();
    this.entries.set(key, { content, answer, until: Date.now() + KEPT_MS });
    answer.catch((cause: unknown) => {
      if (!isDecided(cause)) this.entries.delete(key);
    });
    return answer;
  }

  /** They lie in the order in which they came. */
  private forgetOld(): void {
    for (const [key, { until }] of this.entries) {
      if (until > Date.now()) return;
      this.entries.delete(key);
    }
  }
}
