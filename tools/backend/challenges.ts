/** What a passkey must sign to prove that it is there now: each question counts for one answer. */
import { randomBytes } from 'node:crypto';
import { ApiFailure } from './http/failure';

export const CHALLENGE_MS = 60_000;

interface Challenge {
  challenge: string;
  /** Who may answer; anybody without it. */
  accountId?: string;
  expiresAt: number;
  answer?: string;
}

export interface Redemption {
  challenge: string;
  answer: string;
  /** Whose passkey answers. */
  accountId: string;
  /** Where the phone was told one. */
  challengeId?: string;
}

export class Challenges {
  private readonly pending = new Map<string, Challenge>();

  /** Answers the id, and the text that the authenticator signs. */
  issue(accountId?: string): { challengeId: string; challenge: string } {
    const challengeId = randomBytes(12).toString('hex');
    const challenge = randomBytes(32).toString('base64url');
    this.pending.set(challengeId, { challenge, accountId, expiresAt: Date.now() + CHALLENGE_MS });
    return { challengeId, challenge };
  }

  /** The same answer may come again, when only the reply to it was lost. */
  redeem({ challenge, answer, accountId, challengeId }: Redemption): void {
    const known = challengeId
      ? this.pending.get(challengeId)
      : [...this.pending.values()].find((candidate) => candidate.challenge === challenge);
    const isOpen =
      known?.challenge === challenge && known.expiresAt > Date.now() && (known.answer ?? answer) === answer;
    if (!isOpen || (known.accountId ?? accountId) !== accountId) throw new ApiFailure(400, 'invalid_passkey');
    known.answer = answer;
  }
}
