/** What is printed on a ticket besides its event: hall, row and seat, and whatever else the brand names. */
import { listTexts } from '@/core/i18n/translate';
import { getField, getText, isObject, objectsIn } from '@/core/util/objects';
import { toDisplayString } from '@/core/util/text';
import type { Offer } from '@/data/records/offers/offer';

interface TicketField {
  readonly key: string;
  readonly label: string;
  readonly value: string;
}

type Printed = Pick<Offer, 'venue' | 'fields'>;

const fieldsOf = (record: object): TicketField[] =>
  Object.entries(record).map(([key, value]) => ({ key, label: key, value: toDisplayString(value) }));

function ownFields(fields: unknown): TicketField[] {
  if (!Array.isArray(fields)) return isObject(fields) ? fieldsOf(fields) : [];
  return objectsIn(fields).flatMap((field) => {
    const key = getText(field, 'key');
    return key ? { key, label: getText(field, 'label') || key, value: toDisplayString(field.value) } : [];
  });
}

/** The place inside the venue first. */
export const ticketFields = ({ venue, fields }: Printed): TicketField[] => [
  ...objectsIn(getField(venue, 'position', 'list')).flatMap(fieldsOf),
  ...ownFields(fields),
];

export const ticketNotes = (ticket: Printed): string =>
  listTexts(...ticketFields(ticket).map(({ label, value }) => `${label} ${value}`));

/** How many people the ticket is for; 0 when it doesn't say. */
export function admitsOf(ticket: Printed | null | undefined): number {
  const admits = ticket && ownFields(ticket.fields).find(({ key }) => key === 'admit');
  return Number(admits?.value) || 0;
}
