/**
 * Copies of records for actions: they outlive the record, and what they hold may be shown, sent and
 * answered. Texts of commands come from pages, links and codes, too, and can name any member, so a
 * copy for them carries no key to anything.
 */
import { isObject } from '@/core/util/objects';
import { detachEntity, type StringifyConfig } from '@/data/records/base/stringified';
import { type Card, CardSchema } from '@/data/records/cards/card';
import { type CardMaster, CardMasterSchema } from '@/data/records/cards/cardMaster';
import { CardWidgetSchema, WidgetSchema } from '@/data/records/cards/widget';
import { type Person, PersonSchema } from '@/data/records/person/person';
import { CustomImageSchema } from '@/data/records/person/sharing';
import { type Place, PlaceSchema } from '@/data/records/places/place';
import { AppletWebviewSchema } from '@/data/records/shared';
import type { Stored } from '@/platform/database/types';

const part = ({ stringified }: { readonly stringified: readonly string[] }): StringifyConfig => ({
  stringifyObjects: stringified,
});

export const CARD_DETACH: StringifyConfig = {
  ...part(CardSchema),
  nestedConfigs: { widgets: part(CardWidgetSchema), image: part(CustomImageSchema) },
};
export const CARD_MASTER_DETACH: StringifyConfig = {
  ...part(CardMasterSchema),
  nestedConfigs: {
    widgets: {
      ...part(WidgetSchema),
      nestedConfigs: { applet: { stringifyObjects: [], nestedConfigs: { body: part(AppletWebviewSchema) } } },
    },
  },
};
export const PLACE_DETACH = part(PlaceSchema);
export const PERSON_DETACH = part(PersonSchema);

const SECRET = /(credentials?|secrets?|passwords?|tokens?|(api|private|signing)_?keys?)$/i;

function withoutSecrets(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(withoutSecrets);
  if (!isObject(value)) return value;
  const open = Object.entries(value).filter(([name]) => !SECRET.test(name));
  return Object.fromEntries(open.map(([name, member]) => [name, withoutSecrets(member)]));
}

/** Nobody changes them, so one copy serves an action from its start to its end. */
const copies = new WeakSet<object>();

/** Takes a stored record, or a copy that somebody else made. */
const detachedBy =
  <T extends object>({ stringifyObjects, nestedConfigs }: StringifyConfig) =>
  (record: T | null | undefined): T | undefined => {
    if (!record || copies.has(record)) return record ?? undefined;
    const copy = withoutSecrets(detachEntity(record as Stored<T>, stringifyObjects, nestedConfigs)) as T;
    copies.add(copy);
    return copy;
  };

export const detachCard = detachedBy<Card>(CARD_DETACH);
export const detachCardMaster = detachedBy<CardMaster>(CARD_MASTER_DETACH);
export const detachPlace = detachedBy<Place>(PLACE_DETACH);
export const detachPerson = detachedBy<Person>(PERSON_DETACH);
