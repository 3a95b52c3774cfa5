/**
 * One product, chosen in several ways, is a line of the bag for each way: two coffees with milk and one
 * without are two lines.
 */
import { asWritten, type CommandData, numberIn, recordsIn, sealed, textIn } from '@/actions/command/data';
import { signatureOf } from '../bag/sameThing';
import { choicesIn, filterSelectedOptions, variantIdOf } from './incomingItems';

interface Choice {
  readonly options: unknown;
  readonly quantity: number;
}

/** Equal choices together, in the order in which each was first made. */
function groupConfigurationsByOptions(item: CommandData): Choice[] {
  const groups = new Map<string, Choice>();
  for (const configuration of recordsIn(item, 'configurations')) {
    const options = choicesIn(configuration, 'options');
    const signature = signatureOf(filterSelectedOptions(options));
    const known = groups.get(signature) ?? { options, quantity: 0 };
    const quantity = known.quantity + (numberIn(configuration, 'quantity') ?? 1);
    groups.set(signature, { ...known, quantity });
  }
  return [...groups.values()];
}

const stockKeyOf = (item: CommandData): string => textIn(item, 'sku') || variantIdOf(item) || textIn(item, 'id') || '';

function expandItem(item: CommandData, startIndex: number): CommandData[] {
  const groups = groupConfigurationsByOptions(item);
  if (groups.length === 0) return [item];
  const { configurations: _chosen, ...rest } = asWritten(item);
  return groups.map((group, at) =>
    sealed({ ...rest, ...group, ...(groups.length > 1 && { id: `${stockKeyOf(item)}-${startIndex + at}` }) }),
  );
}

/** Numbered through the whole list. */
export function expandItemsByConfigurations(items: readonly CommandData[]): CommandData[] {
  const expanded: CommandData[] = [];
  for (const item of items) expanded.push(...expandItem(item, expanded.length));
  return expanded;
}
