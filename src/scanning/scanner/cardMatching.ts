/** Which brand a scanned card is of, by the patterns that the brands' programs bring along. */
import { inviteToJoin } from '@/actions/command/invitation';
import { toCard } from '@/actions/routes';
import { compilePattern } from '@/core/barcodes/patterns';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { getPartyServices } from '@/core/services';

const EMITTER = 'cardMatching';
const log = logger(EMITTER);

interface Pattern {
  readonly regex: string | RegExp;
}
interface NumberPattern extends Pattern {
  /** Taken off the front of what was found; a pattern, too. */
  readonly prefix?: string;
  /** No number is longer. */
  readonly length?: number;
}
interface MatchedMaster {
  readonly id: string;
  readonly barcodePatterns?: readonly NumberPattern[];
  readonly numberPatterns?: readonly Pattern[];
}

const find = (text: string, { regex }: Pattern): RegExpExecArray | null =>
  compilePattern(String(regex), log, 'Invalid pattern:')?.exec(text) ?? null;

/** What the first fitting pattern picks out of a code; null when none fits. */
export function extractCardNumber(text: string, patterns: readonly NumberPattern[] = []): string | null {
  for (const pattern of patterns) {
    const found = find(text, pattern);
    if (!found) continue;
    const picked = found[1] || found[0];
    const prefix = pattern.prefix && find(picked, { regex: `^(?:${pattern.prefix})` });
    const number = prefix ? picked.slice(prefix[0].length) : picked;
    return pattern.length ? number.slice(0, pattern.length) : number;
  }
  return null;
}

/** Those whose pattern took the whole code (1) stand before those that took a part of it (2). */
export function matchCardMasters(
  text: string,
  cardMasters: readonly MatchedMaster[] = [],
): Array<{ readonly id: string; readonly score: 1 | 2 }> {
  const matches = cardMasters.flatMap(({ id, barcodePatterns, numberPatterns = [] }) => {
    const number = extractCardNumber(text, barcodePatterns);
    const fits = number && numberPatterns.some((pattern) => find(number, pattern));
    return fits ? { id, score: number === text ? (1 as const) : (2 as const) } : [];
  });
  return matches.sort((one, other) => one.score - other.score);
}

export const matchSimpleCardMasters = <Master extends { readonly patterns?: readonly NumberPattern[] }>(
  text: string,
  cardMasters: readonly Master[],
): Master[] => cardMasters.filter(({ patterns }) => extractCardNumber(text, patterns));

const toPatterns = (texts: readonly string[]): Pattern[] => texts.map((regex) => ({ regex }));

/**
 * Opens the card that the person has of the brand, else the brand's way to get one. False when no brand fits, or
 * several do: a wrong one would be worse than none.
 */
export async function leadToBrand(text: string): Promise<boolean> {
  try {
    const { cardMasterRepository, cardRepository, personService, eventEmitter } = getPartyServices();
    const masters = await cardMasterRepository.findVisible();
    const rules = masters.map(({ id, barcodePatterns, numberPatterns }) => ({
      id,
      barcodePatterns: toPatterns(barcodePatterns),
      numberPatterns: toPatterns(numberPatterns),
    }));
    const matches = matchCardMasters(text.trim(), rules).map(({ id }) => id);
    if (matches.length === 0) return false;
    const held = await cardRepository.findByMasterIds(matches);
    const [card] = held;
    if (card && held.every(({ masterId }) => masterId === card.masterId)) {
      eventEmitter.emit(Events.NAVIGATION_REQUESTED, toCard(card.id), EMITTER);
      return true;
    }
    const master = matches.length === 1 && masters.find(({ id }) => id === matches[0]);
    const personId = personService.getPerson()?.id;
    if (!master || !personId) return false;
    inviteToJoin(master, { personId, trigger: 'scan' }, eventEmitter);
    return true;
  } catch (cause) {
    log.warn('The brand of a code was not found', {}, cause);
    return false;
  }
}
