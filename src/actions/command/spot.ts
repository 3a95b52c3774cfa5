import { translate } from '@/core/i18n/translate';
import type { PlainObject } from '@/core/util/objects';
import type { Card } from '@/data/records/cards/card';
import { resolvePlaceOnly } from './commandContext';
import { brandNameOf, type Question, quotable } from './consent';
import { asRead, type CommandData, listIn, numberIn, recordIn, textIn } from './data';
import type { CommandServices } from './services';

/** A spot as check-ins take it: they refuse one whose numbers and lists are texts. */
export const readSpot = (spot: CommandData): PlainObject =>
  asRead(spot, { ttl: numberIn, radius: numberIn, position: listIn });

/** The one that the data name. */
export function spotIn(data: CommandData): PlainObject | undefined {
  const spot = recordIn(data, 'spot');
  return spot && readSpot(spot);
}

/** Signs hang where people stand, but a link can come from anywhere. */
export async function askIfThere(
  data: CommandData,
  card: Pick<Card, 'masterId'> | null | undefined,
  services: Pick<CommandServices, 'cardMasterService' | 'placeRepository'>,
): Promise<Question> {
  const spot = recordIn(data, 'spot') ?? data;
  const place = await resolvePlaceOnly(textIn(spot, 'placeId') ?? textIn(data, 'placeId'), services);
  const program = card && (await services.cardMasterService.findById(card.masterId));
  const brand = brandNameOf(program ?? place);
  const name = textIn(spot, 'name')?.trim();
  const isNamed = name && name !== place?.name;
  const told = [
    translate('actions.questions.there.message', { brand }),
    ...(isNamed ? [translate('actions.questions.there.spot', { spot: quotable(name) })] : []),
  ];
  return {
    title: translate('actions.questions.there.title', { place: place?.name || brand }),
    message: told.join(' '),
  };
}
