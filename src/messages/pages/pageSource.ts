/** What one page of a message is made of, copied from its record: that can change or go while the page is made. */
import { globalI18nManager } from '@/core/i18n/manager';
import {
  filledText,
  getField,
  getText,
  getValue,
  isObject,
  objectsIn,
  type PlainObject,
  parseJson,
} from '@/core/util/objects';
import { ORVIK_ID } from '@/data/records/cards/cardMaster';
import type { Message } from '@/data/records/message';
import type { MessagePart } from './paths';

interface NamedFile {
  readonly uri: string;
  /** Others of the sender use it, too. */
  readonly shared: boolean;
}

export interface PageSource {
  readonly messageId: string;
  /** Whose files it shares: the card's that it came to, or those of whoever writes to people without one. */
  readonly sender: string;
  readonly templateId: string;
  readonly cardId: string | null;
  readonly part: MessagePart;
  /** Where the page comes from, and the language that it is written in. */
  readonly url: string;
  readonly language: string;
  readonly files: readonly NamedFile[];
  readonly param: PlainObject | undefined;
  readonly personalize: PlainObject | undefined;
  readonly localStates: PlainObject | undefined;
  /** When the server last changed the page or its files; 0 when it never has. */
  readonly updatedAt: number;
}

/** Records keep some of their fields as JSON text; one that can't be read counts as missing. */
function jsonAt(source: unknown, path: string): unknown {
  const value = getValue(source, path);
  return typeof value === 'string' ? parseJson(value) : value;
}

const objectAt = (source: unknown, path: string): PlainObject | undefined => {
  const value = jsonAt(source, path);
  return isObject(value) ? value : undefined;
};

const filesIn = (value: unknown): NamedFile[] | undefined =>
  Array.isArray(value)
    ? objectsIn(value).flatMap((file) => {
        const uri = filledText(file.uri);
        return uri ? { uri, shared: file.shared === true } : [];
      })
    : undefined;

/** The message's own words in the language; languages are spelled in many ways. */
function translationOf(message: Message, language: string): readonly [key: string, texts: unknown] | undefined {
  const translations = objectAt(message, 'globalize.t') ?? {};
  return Object.entries(translations).find(([key]) => key.toLowerCase() === language.toLowerCase());
}

/** Nothing when the message has no such page. */
export function readPageSource(
  message: Message,
  part: MessagePart,
  language: string = globalI18nManager.getCurrentLanguage(),
): PageSource | null {
  const [key, texts] = translationOf(message, language) ?? ['', undefined];
  const translated = getText(texts, `${part}.html`);
  const url = translated || getText(message, `${part}.html`);
  if (!url) return null;
  const usual = message.globalize?.default;
  const own = translated && key !== usual ? filesIn(getValue(texts, `${part}.resources`)) : undefined;
  return {
    messageId: message.id,
    sender: message.cardId || message.merchantId || ORVIK_ID,
    templateId: message.templateId,
    cardId: message.cardId,
    part,
    url,
    language: translated ? key : (usual ?? 'en'),
    files: own ?? filesIn(jsonAt(message, `${part}._resources`)) ?? [],
    param: objectAt(message, `${part}._param`),
    personalize: objectAt(message, '_personalize'),
    localStates: objectAt(message, '_localStates'),
    updatedAt: message.when?.rsrcUpdated?.getTime() ?? 0,
  };
}

/** What the brand lays under the page; most pages bring their own. */
export const groundOf = (message: Message): string | undefined =>
  filledText(getValue(readPageSource(message, 'body')?.param, 'styles.backgroundColor'));

/** The page stays with its server: all that it names is fetched from there. */
export const isRemote = ({ part, param }: Pick<PageSource, 'part' | 'param'>): boolean =>
  part === 'body' && getField(param, 'remoteOrigin', 'flag') === true;
