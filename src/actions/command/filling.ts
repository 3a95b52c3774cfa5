/**
 * What texts of a command are filled with. Whoever has written them reads what comes of it, so a brand's page gets its
 * own card and the person's name; so do codes and links, and what they hold then leaves the phone only with the
 * person's word.
 */
import { throwActionError } from '@/core/errors/actionErrors';
import { ACTION } from '@/core/errors/codes';
import { isAppAddress } from '@/core/settings/appAddresses';
import { isObject, type PlainObject, parseJson } from '@/core/util/objects';
import { renderObject } from '@/core/util/templates';
import { isOrvikID } from '@/data/records/cards/cardMaster';
import { type Asker, markCommands } from '../asker';
import type { ActionCommand } from '../types';
import { ActionObject, CommunicateAction, NfcAction, RemoteAction } from '../vocabulary';

/** Under these names lie commands that run later, and are filled then. */
export const LATER = ['action', 'actions'];

const NAMES = ['id', 'givenName', 'familyName', 'fullName', 'alias', 'name'];

const isLimited = ({ open, page }: Asker): boolean => Boolean(open) || (page !== undefined && !isOrvikID(page));

const nameOf = (person: unknown): PlainObject | undefined =>
  isObject(person) ? Object.fromEntries(NAMES.map((name) => [name, person[name]])) : undefined;

const isSame = (one: unknown, other: unknown): boolean => JSON.stringify(one) === JSON.stringify(other);

interface Filled {
  readonly value: unknown;
  readonly asker: Asker | undefined;
}

/** A placeholder without a value stays, but none that asks for more of the person than whoever wrote it may know. */
export function fillTexts(template: unknown, values: object, asker: Asker | undefined): Filled {
  if (!asker || !isLimited(asker)) {
    return { value: markCommands(asker, renderObject(template, values, { ignoreKeys: ['actions'] })), asker };
  }
  const options = { ignoreKeys: asker.open ? LATER : ['actions'] };
  const person: unknown = Reflect.get(values, 'person');
  const value = renderObject(template, { ...values, person: nameOf(person) }, options);
  if (!isSame(value, renderObject(value, { person }, options))) {
    throwActionError(ACTION.ACTION_NO_PERMISSION, 'Texts from outside learn no more of the person than the name');
  }
  const writer: Asker = asker.open && !isSame(value, template) ? { ...asker, isFilled: true } : asker;
  return { value: markCommands(writer, value), asker: writer };
}

/** What people read before they send it. */
const SEEN: readonly string[] = [
  CommunicateAction.CALL,
  CommunicateAction.EMAIL,
  CommunicateAction.SMS,
  CommunicateAction.MESSAGING,
];
const SEEN_SCHEMES = ['tel', 'sms', 'mailto'];
/** As generous as those that open them: "https:host" and "//host" lead somewhere, too. */
const ADDRESS = /^(?:([a-z][a-z\d+.-]*):(?=\S)|(?=\/\/))\/*(?:[^/?#\s]*@)?([^/?#\s:\\]*)/i;
const ADDRESS_WITHIN = /[a-z][a-z\d+.-]*:\/\/[^\s"'<>]+/gi;

function hostOf(address: string): string | undefined {
  const [, scheme = '', host = ''] = ADDRESS.exec(address) ?? [];
  if ((!scheme && !host) || isAppAddress(address) || SEEN_SCHEMES.includes(scheme.toLowerCase())) return undefined;
  return ((/^(?:https?|wss?|intent|)$/i.test(scheme) && host) || scheme).toLowerCase();
}

function hostsIn(value: unknown): string[] {
  if (Array.isArray(value)) return value.flatMap(hostsIn);
  if (isObject(value)) {
    return Object.entries(value).flatMap(([name, member]) => (LATER.includes(name) ? [] : hostsIn(member)));
  }
  if (typeof value !== 'string') return [];
  const told = parseJson(value);
  if (typeof told === 'object') return hostsIn(told);
  // Whoever opens an address passes over these.
  const text = value.replace(/\p{Cc}/gu, '').trim();
  return [text, ...(text.match(ADDRESS_WITHIN) ?? [])].flatMap((address) => hostOf(address) || []);
}

/** Nobody can say who is at the other end of a socket, or who reads a tag. */
const UNNAMED = [`${ActionObject.REMOTE}.${RemoteAction.SEND}`, `${ActionObject.NFC}.${NfcAction.WRITE}`];

const isFilledForOutsider = ({ context }: ActionCommand): boolean =>
  Boolean(context?.asker?.open && context.asker.isFilled);

/** Whether it would take what the phone has filled in to somebody of whom the person can't be told. */
export const leavesForAnybody = (command: ActionCommand): boolean =>
  isFilledForOutsider(command) && UNNAMED.includes(`${command.object}.${command.action}`);

/** Where the command would take what the phone has filled in, if to somebody else than the product. */
export function findReceiver(command: ActionCommand): string | undefined {
  const { object, action, data } = command;
  if (!isFilledForOutsider(command)) return undefined;
  return object === ActionObject.COMMUNICATE && SEEN.includes(action) ? undefined : hostsIn(data)[0];
}
