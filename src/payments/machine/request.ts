import type { Through } from '@/commerce/through';
import type { AppError } from '@/core/errors/appError';
import type { PlainObject } from '@/core/util/objects';
import { PaymentMethodType } from '@/settings/capabilities/paymentMethods';
import type { PaymentMethod } from '../methods';

export interface Machine {
  readonly id: string;
  /** A place has it: else the id is whatever somebody has written into the code, and nobody is shown it. */
  readonly isKnown?: boolean;
  /** "vending" or "smartfridge". */
  readonly type: string;
  /** Who runs it; has nothing to do with the payment. */
  readonly provider?: string;
  /** Where exactly it stands, as its code says. */
  readonly spot?: PlainObject;
}

export interface HoldRequest {
  readonly machine: Machine;
  /** Major units; a fridge that trusts people holds 0. */
  readonly amount: number;
  /** The code. */
  readonly currency: string;
  /** The card that the order belongs to, and its program. */
  readonly cardId: string;
  readonly masterId: string;
  readonly personId: string;
  readonly placeId?: string;
  readonly payee?: string;
  readonly methods: readonly PaymentMethod[];
  /** The person proves who they are before a card or a balance is used. */
  readonly mustConfirm: boolean;
  /** Without a choice and without a tap: the first balance that suffices is held at once. */
  readonly isFast: boolean;
  readonly through?: Through;
  readonly saveMethod?: boolean;
  /** Plays this end in place of one: nothing is held, and no door opens. */
  readonly previewState?: { readonly status: 'processing' | 'success' | 'error'; readonly error?: AppError };
}

/** "topUp": the person has left for the card whose balance doesn't suffice. */
export type HoldOutcome = 'opened' | 'cancelled' | 'topUp';

/** What a balance lacks; others are asked by whoever gives them. */
export const missingOn = ({ type, amount: balance }: PaymentMethod, amount: number): number =>
  type === PaymentMethodType.STOREDVALUE ? Math.max(0, amount - balance) : 0;

/** As long as nobody has chosen: the first that suffices. */
export function findHolding(methods: readonly PaymentMethod[], amount: number): PaymentMethod | undefined {
  const ready = methods.filter(({ requiresSetup }) => !requiresSetup);
  return ready.find((method) => missingOn(method, amount) === 0) ?? ready[0];
}
