/**
 * Cards bring a token of their own along, by which a brand's page speaks for the card and not for the person: it
 * opens the services of the brand, and of the other calls those that name nothing but this card and its programme.
 */
import { createHmac } from 'node:crypto';
import { getField, getText, objectsIn, type PlainObject } from '@/core/util/objects';
import { ApiFailure } from './http/failure';
import type { Records } from './records';
import type { Identity } from './tokens';
import { worldId } from './world/ids';

const SECRET = 'orvik-stand-in cards';

const encode = (value: object): string => Buffer.from(JSON.stringify(value)).toString('base64url');
const signature = (content: string): string => createHmac('sha256', SECRET).update(content).digest('base64url');

/** As a card's row has them. The token lasts as long as the card, and may tell more of who holds it. */
export function cardCredentials(cardId: string, holder: object = {}): object {
  const content = `${encode({ alg: 'HS256', typ: 'JWT' })}.${encode({ user: { ...holder, cardId } })}`;
  return { remote: { orvik: { Authorization: `Bearer ${content}.${signature(content)}` } } };
}

/** The card that the token is of; nothing for any other token. */
export function readCardToken(token: string): string | undefined {
  const [header, payload = '', signed] = token.split('.');
  if (signed !== signature(`${header}.${payload}`)) return undefined;
  return getText(JSON.parse(Buffer.from(payload, 'base64url').toString()), 'user.cardId');
}

/** Signs the holder on at the brand's site. */
export const signOnKey = (cardId: string): string => signature(`sign-on ${cardId}`);

/**
 * What a card's row says of widgets whose site takes a signed token. Everybody gets the programme, so a key that stood there
 * would let each of them sign for all.
 */
export const widgetsWithKeys = (cardId: string, ofProgramme: unknown): PlainObject[] =>
  objectsIn(ofProgramme).flatMap(({ key, param }) => {
    const sso = getField(param, 'sso', 'object');
    if (!sso?.endpoint) return [];
    return [{ key, param: { sso: { ...sso, credentials: { secret: signOnKey(cardId) } } } }];
  });

interface Asked {
  readonly name: string;
  readonly fields: Readonly<Record<string, unknown>>;
}

/** Who holds the card, for a call that is the card's. */
export function holderOf(cardId: string, { name, fields }: Asked, records: Records): Identity {
  const { row: card, owner } = records.find('card', cardId) ?? {};
  const account = records.all('account').find(({ row }) => row.personId === owner && !row.deletedAt);
  if (!card || card.deletedAt || !owner || !account) throw new ApiFailure(401, 'request_unauthorized');

  const about = ['id', 'masterId', 'cardId'].flatMap((field) => fields[field] ?? []);
  const isOwn =
    name === 'Brands.api'
      ? worldId('cardmaster', String(fields.brand)) === card.masterId
      : about.length > 0 && about.every((id) => id === cardId || id === card.masterId);
  const others = JSON.stringify(fields).match(/[\da-f]{24}/g) ?? [];
  const isAlone = others.every((id) => id === cardId || records.find('card', id)?.owner !== owner);
  if (!isOwn || !isAlone) throw new ApiFailure(403, 'request_forbidden', 'That is not for this card');
  return { personId: owner, accountId: account.row.id };
}
