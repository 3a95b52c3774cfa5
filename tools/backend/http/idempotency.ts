/** Answers a repeated request with the first one's answer, so that a retry does nothing twice. */
import { ApiFailure } from './failure';

const KEPT = 1000;

interface Entry {
  content: string;
  answer: Promise<unknown>;
}

export class IdempotentWork {
  private readonly entries = new Map<string, Entry>();

  async run(key: string, content: string, work: () => Promise<unknown>): Promise<unknown> {
    const known = this.entries.get(key);
    if (known) {
      if (known.content !== content) throw new ApiFailure(422, 'request_validation_error', 'Idempotency key reused');
      return known.answer;
    }
    const answer = work();
    this.entries.set(key, { content, answer });
    // A refusal is an answer; a crash is none, and the next try deserves a real one.
    answer.catch((cause: unknown) => {
      if (!(cause instanceof ApiFailure)) this.entries.delete(key);
    });
    const [oldest] = this.entries.keys();
    if (this.entries.size > KEPT && oldest) this.entries.delete(oldest);
    return answer;
  }
}
