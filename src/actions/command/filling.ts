/**
 * What texts of a command are filled with. Whoever has written them reads what comes of it, so everybody but the product
 * has a value of their own, which is put together here, member by member: nothing is taken out of a richer one.
 *
 * Codes and links can be anybody's. Their texts are filled with what the steps before have told them, and with no more.
 * What the phone itself knows goes to the card's brand and to the product, or is shown to the person.
 */
import type { PlainObject } from '@/core/util/objects';
import { renderObject } from '@/core/util/templates';
import { isOrvikID } from '@/data/records/cards/cardMaster';
import type { Person } from '@/data/records/person/person';
import { type Asker, markCommands } from '../asker';
import type { Answers, ResolvedActionContext } from '../types';
import { asWritten, type CommandData, sealed } from './data';

/** Under these names lie commands that run later, and are filled then. */
export const LATER = ['action', 'actions'];

export interface Filling {
  /** A text, or any data, as whoever has written them may read them. */
  fill(template: unknown): unknown;
  /** The data of a command for the card's brand and the product, who may know more than a code or a link does. */
  confide(data: CommandData): CommandData;
  /** And for the person, who may know all. */
  show(data: CommandData): CommandData;
}

const asIs = <Data>(data: Data): Data => data;
export const NO_FILLING: Filling = { fill: asIs, confide: asIs, show: asIs };

/** A card of another brand than the asker's may be known by its id alone. */
type Known = Omit<ResolvedActionContext, 'card'> & { readonly card?: PlainObject | ResolvedActionContext['card'] };

const nameOf = ({ id, givenName, familyName, fullName, alias, name }: Partial<Person> = {}) => ({
  ...{ id, givenName, familyName, fullName, alias, name },
});

export const valuesIn = (answers: Answers = {}, member: 'value' | 'told' = 'value'): PlainObject =>
  Object.fromEntries(Object.entries(answers).map(([name, answer]) => [name, answer[member]]));

/** Texts name it by either way. */
const whereabouts = <Spot>(spot: Spot, context?: PlainObject) => ({
  spot,
  context: spot ? { ...context, spot } : context,
});

/** As `context.card` and its like tell a page anyway. */
const forPage = ({ card, cardMaster, place, person, spot, tenantCode, answers }: Known): PlainObject => ({
  ...valuesIn(answers),
  ...{ card, cardMaster, place, tenantCode, person: nameOf(person) },
  ...whereabouts(spot),
});

/** Enough to say which card it is, whose, and where. */
const forAnybody = ({ card, place, person, spot }: Known): PlainObject => ({
  card: card && { id: card.id, number: card.number, masterId: card.masterId },
  place: place && { id: place.id },
  person: nameOf(person),
  ...whereabouts(spot && { id: spot.id, placeId: spot.placeId }),
});

const forProduct = ({ answers, spot, context, ...records }: Known): PlainObject => ({
  ...valuesIn(answers),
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
    const about = forAnybody(known);
    const fillDataWith = (values: PlainObject) => (data: CommandData) =>
      sealed(fillWith(values)(asWritten(data)) as PlainObject);
    return {
      fill: fillWith(valuesIn(known.answers, 'told')),
      confide: fillDataWith(about),
      show: fillDataWith({ ...valuesIn(known.answers), ...about }),
    };
  }
  const isPages = page !== undefined && !isOrvikID(page);
  return { ...NO_FILLING, fill: fillWith(isPages ? forPage(known) : forProduct(known)) };
}
