import { readOpen } from '@/actions/asker';
import { speakerNameOf } from '@/actions/command/consent';
import { translate } from '@/core/i18n/translate';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import type { BagItem } from '../bagRecord';

/** Whose words the lines of a bag are: anybody's, where a code or a link has put one there, or else the brand's. */
export function speakerOf(
  lines: ReadonlyArray<Pick<BagItem, 'saidBy'>>,
  program: Pick<CardMaster, 'name' | 'brand'> | null | undefined,
): string | undefined {
  const [way] = lines.flatMap(({ saidBy }) => readOpen(saidBy) ?? []);
  if (way) return translate(`actions.saidBy.${way}`);
  return program ? speakerNameOf(program) : undefined;
}
