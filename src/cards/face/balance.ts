/** The balance on a card's face, and how the brand wants it to look. */
import { logger } from '@/core/log/logger';
import { formatStoredValueBalance, notationFor } from '@/core/money/money';
import { getText, isObject, parseJson } from '@/core/util/objects';
import type { StoredValueStyleConfig } from '@/data/records/cards/brand';
import { CardState } from '@/data/records/cards/card';
import type { BalanceStyle, CardFaceFront, FaceCard, FaceMaster } from './types';

const log = logger('cardRenderData');

function parseStyle(text: string | null | undefined): Readonly<Record<string, unknown>> | undefined {
  const style = parseJson(text);
  return isObject(style) ? style : undefined;
}

export function extractBalanceStyle(
  style: Partial<StoredValueStyleConfig> | null | undefined,
): BalanceStyle | undefined {
  if (!style) return undefined;
  return {
    color: style.color ?? undefined,
    fontSize: style.fontSize ?? undefined,
    containerStyle: parseStyle(style.container),
    textStyle: parseStyle(style.text),
  };
}

export function shouldHideBalance(card: FaceCard, master: FaceMaster): boolean {
  const balance = card.storedValue?.balance ?? undefined;
  if (balance === undefined) return false;
  // What was on a card that was given away is a friend's by now.
  if (card.options?.hideBalance === true || card.state === CardState.TRANSFERRED) return true;
  const hidesZero = card.options?.hideZeroBalance === true || master.options?.hideZeroBalance === true;
  return balance === 0 && hidesZero;
}

function currencyOf(card: FaceCard, master: FaceMaster): string | undefined {
  const ofBalance = card.storedValue?.currency?.code || master.storedValue?.currency?.code;
  // Money can come to a card that never had any, of a program that only says in which currency it is paid.
  const code = ofBalance || getText(master.payments, 'currency.code');
  if (!code || code.trim()) return code || undefined;
  log.error(`Invalid currency code for card ${card.id}`);
  return undefined;
}

/** How the brand writes it. Cards of one program can hold different money: they are sold in several countries. */
export function brandNotation(program: FaceMaster['storedValue'], code: string | undefined) {
  const { currency, style } = program ?? {};
  const symbol = style?.symbol || currency?.symbol;
  return notationFor(code, { code: currency?.code, symbol, precision: currency?.precision });
}

type BalanceFields = Pick<
  CardFaceFront,
  'balance' | 'balanceCurrency' | 'balanceSymbol' | 'balancePrecision' | 'balanceFormat' | 'balanceStyle'
>;

export function getBalanceFields(card: FaceCard, master: FaceMaster): BalanceFields {
  const { style } = master.storedValue ?? {};
  const balanceStyle = extractBalanceStyle(style);
  if (shouldHideBalance(card, master)) return { balanceStyle };
  const balance = card.storedValue?.balance ?? undefined;
  const balanceCurrency = balance === undefined ? undefined : currencyOf(card, master);
  const { symbol, precision } = brandNotation(master.storedValue, balanceCurrency);
  return {
    balance,
    balanceCurrency,
    balanceSymbol: symbol,
    balancePrecision: precision,
    balanceFormat: style?.format ?? undefined,
    balanceStyle,
  };
}

/** As it stands on the card; empty without one. */
export function getBalanceText(front: BalanceFields, locale: string): string {
  const { balance, balanceCurrency: currency, balanceSymbol: symbol, balancePrecision: precision } = front;
  if (balance === undefined || !currency) return '';
  const format = front.balanceFormat;
  if (currency.trim()) return formatStoredValueBalance(balance, currency, { symbol, precision, format, locale });
  log.error('Missing currency for balance on card');
  return '';
}
