/**
 * What texts of a command are filled with. Whoever has written them reads what comes of it, so everybody but the product
 * has a value of their own, which is put together here, member by member: nothing is taken out of a richer one.
 *
 * Codes and links can be anybody's. Their texts are filled with what the steps before have told them, and with no more.
 * What the phone itself knows goes to the card's brand and to the product, or is read by the person.
 */
import type { PlainObject } from '@/core/util/objects';
import { renderObject } from '@/core/util/templates';
import { isOrvikID } from '@/data/records/cards/cardMaster';
import type { Person } from '@/data/records/person/person';
import { type Asker, markCommands } from '../asker';
import type { ResolvedActionContext } from '../types';
import { asWritten, type CommandData, sealed } from './data';

/** Under these names lie commands that run later, and are filled then. */
export const LATER = ['action', 'actions'];

export interface Filling {
  /** A text, or any data, as whoever has written them may read them. */
  fill(template: unknown): unknown;
  /** The same data as the card's brand, the product and the person may read them. */
  confide(data: CommandData): CommandData;
}

export const NO_FILLING: Filling = { fill: (template) => template, confide: (data) => data };

/** A card of another brand than the asker's may be known by its id alone. */
type Known = Omit<ResolvedActionContext, 'card'> & { readonly card?: PlainObject | ResolvedActionContext['card'] };

const nameOf = ({ givenName, familyName, fullName, alias, name }: Partial<Person> = {}) => ({
  givenName,
  familyName,
  fullName,
  alias,
  name,
});

/** Texts name it by either way. */
const whereabouts = <Spot>(spot: Spot, context?: PlainObject) => ({
  spot,
  context: spot ? { ...context, spot } : context,
});

/** As `context.card` and its like tell a page anyway. */
const forPage = ({ card, cardMaster, place, person, spot, tenantCode, answers }: Known): PlainObject => ({
  ...answers,
  card,
  cardMaster,
  place,
  tenantCode,
  person: { id: person?.id, ...nameOf(person) },
  ...whereabouts(spot),
});

/** Enough to say which card it is, whose, and where. */
const forAnybody = ({ card, place, person, spot }: Known): PlainObject => ({
  card: card && { id: card.id, number: card.number, masterId: card.masterId },
  place: place && { id: place.id, name: place.name },
  person: nameOf(person),
  ...whereabouts(spot && { id: spot.id, placeId: spot.placeId, name: spot.name }),
});

const forProduct = ({ answers, spot, context, ...records }: Known): PlainObject => ({
  ...answers,
  ...records,
  ...whereabouts(spot, context),
});

/** A placeholder without a value stays. */
export function fillingFor(asker: Asker | undefined, known: Known): Filling {
  const { open, page } = asker ?? {};
  const ignoreKeys = open ? LATER : ['actions'];
  const fillWith = (values: PlainObject) => (template: unknown) =>
    markCommands(asker, renderObject(template, values, { ignoreKeys }));
  if (open) {
    const fillMore = fillWith(forAnybody(known));
    return {
      fill: fillWith({ ...known.answers }),
      confide: (data) => sealed(fillMore(asWritten(data)) as PlainObject),
    };
  }
  const isPages = page !== undefined && !isOrvikID(page);
  return { ...NO_FILLING, fill: fillWith(isPages ? forPage(known) : forProduct(known)) };
}
