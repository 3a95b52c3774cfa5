/** Codes without a strong check digit are misread now and then: such a one counts once several pictures agree. */
import { BASE_SETTINGS } from '@/core/settings/baseSettings';
import { clock } from '@/platform/clock';
import { readBarcodeTypes } from '../codes';
import type { DetectedBarcode } from '../scanRecords';

const WINDOW_MS = 1000;
const SHORTEST_HISTORY = 3;

interface Rule {
  readonly times: number;
  readonly types: readonly string[];
}

/** Answers for each reading whether it counts. Each scanner has its own. */
export function createAgreement({ times, types }: Rule = BASE_SETTINGS.App.scan.validation) {
  const doubtful = readBarcodeTypes(types);
  const length = Math.max(times, SHORTEST_HISTORY);
  const needed = Math.floor(length / 2) + 1;
  let history: Array<{ readonly key: string; readonly at: number }> = [];

  return ({ type, value }: Pick<DetectedBarcode, 'type' | 'value'>): boolean => {
    if (times <= 1 || !doubtful.includes(type)) return true;
    const at = clock.monotonic();
    const key = `${type}:${value}`;
    history = [...history.filter((reading) => at - reading.at <= WINDOW_MS), { key, at }].slice(-length);
    if (history.filter((reading) => reading.key === key).length < needed) return false;
    history = [];
    return true;
  };
}
