import { type CardMaster, currencyCodeOf } from '@/data/records/cards/cardMaster';
import { type CommandData, textIn } from './data';

/**
 * In which a command wants to be paid. It stands beside the sum in large letters, and on the button: a text that is neither
 * a code nor what the program itself calls its money gives way to the program's.
 */
export function currencyIn(
  data: CommandData | undefined,
  path: string,
  program?: Pick<CardMaster, 'payments' | 'storedValue'> | null,
): string | undefined {
  const named = textIn(data, path)?.trim();
  const usual = program ? currencyCodeOf(program) : undefined;
  const isKnown = named && (/^[a-z]{3}$/i.test(named) || [usual, program?.storedValue?.currency?.code].includes(named));
  return isKnown ? named : usual;
}
