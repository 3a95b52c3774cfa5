/** On which of the person's cards a message can be found. */
import { needsRegistration } from '@/actions/command/heldCards';
import { getField, getText, parseJson } from '@/core/util/objects';
import { type Card, isBeingGiven } from '@/data/records/cards/card';
import { type CardMaster, isOrvikID } from '@/data/records/cards/cardMaster';

/** Cards that the brand issued are the person's from some moment on; all others were so from the beginning. */
function isPersons(card: Card, master: CardMaster, now: Date): boolean {
  if (isBeingGiven(card)) return false;
  const { issued, notified, registered } = card.when ?? {};
  const isManaged = master.features?.managed;
  if (isManaged === false) return !issued || Boolean(notified || registered);
  const isWaiting = !isOrvikID(master.id) && needsRegistration(card, master);
  return isManaged === true && Boolean(issued) && !isWaiting && (!card.activeTime || card.activeTime <= now);
}

/** The masters of the cards that are the person's, by the ids of the cards. */
export function cardsWithMail(cards: readonly Card[], masters: readonly CardMaster[]): ReadonlyMap<string, CardMaster> {
  const now = new Date();
  const byId = new Map(masters.map((master) => [master.id, master]));
  return new Map(
    cards.flatMap((card) => {
      const master = byId.get(card.masterId);
      return master && isPersons(card, master, now) ? [[card.id, master]] : [];
    }),
  );
}

/** One of the card's widgets leads to messages of the kind. */
export const showsKind = (master: CardMaster, kind: string): boolean =>
  master.widgets.some((widget) => {
    const param = parseJson(getText(widget, '_param'));
    const kinds = getField(param, 'kinds', 'list');
    return getText(param, 'model') === 'message' && (!kinds || kinds.includes(kind));
  });
