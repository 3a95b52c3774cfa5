/** Cards that people keep for later payments. The phone keeps them safe, one entry for each person. */
import { AppError } from '@/core/errors/appError';
import { PAYMENT } from '@/core/errors/codes';
import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { generateShortId } from '@/core/util/ids';
import { getText, isObject } from '@/core/util/objects';
import { Turns } from '@/core/util/turns';
import { CREDENTIALS_NOT_FOUND, SecureStorageService, SecurityDomain } from '@/data/secure/secureStorage';
import type { SavedPaymentMethod, SetupRequest, SetupResult } from '../payment';

export type MethodChanges = Partial<Omit<SavedPaymentMethod, 'id' | 'provider' | 'createdAt' | 'updatedAt'>>;

type ByProvider = Readonly<Record<string, readonly SavedPaymentMethod[]>>;

const isSaved = (value: unknown): value is SavedPaymentMethod =>
  ['id', 'type', 'provider'].every((name) => getText(value, name) !== undefined);

function requireSaved(known: readonly SavedPaymentMethod[], id: string): SavedPaymentMethod {
  const method = known.find((saved) => saved.id === id);
  if (method) return method;
  throw new AppError({ code: PAYMENT.PAYMENT_METHOD_NOT_FOUND, message: `Payment method not found: ${id}` });
}

const unreadable = (message = 'The saved payment methods can’t be used'): AppError =>
  new AppError({ code: PAYMENT.PAYMENT_METHOD_UNAVAILABLE, message });

/** Only an entry that isn't there is empty. What can't be read must not be overwritten. */
async function readAll(personId: string): Promise<ByProvider> {
  const read = await SecureStorageService.getCredentials(SecurityDomain.PAYMENT, `${personId}.methods`);
  const isEmpty = read.error === CREDENTIALS_NOT_FOUND || (read.success && !isObject(read.data));
  if (isEmpty || read.error === 'Invalid credential format') return {};
  if (!read.success) throw unreadable();
  const entries = Object.entries(isObject(read.data) ? read.data : {});
  return Object.fromEntries(
    entries.map(([provider, methods]) => [provider, Array.isArray(methods) ? methods.filter(isSaved) : []]),
  );
}

export async function getSavedMethods(
  personId: string,
  type?: string,
  provider?: string,
): Promise<SavedPaymentMethod[]> {
  const saved = await readAll(personId).catch((): ByProvider => ({}));
  return Object.entries(saved)
    .filter(([name]) => !provider || name === provider)
    .flatMap(([, methods]) => methods)
    .filter((method) => !type || method.type === type);
}

/** Of all payment companies together; none when they can't be read. */
export const countSavedMethods = async (personId: string): Promise<number> => (await getSavedMethods(personId)).length;

export class SavedMethods {
  private readonly turns = new Turns();

  constructor(private readonly eventEmitter: EventBus) {}

  async add(
    personId: string,
    method: NonNullable<SetupResult['paymentMethod']>,
    source: SetupRequest['source'],
  ): Promise<SavedPaymentMethod> {
    const now = new Date().toISOString();
    const added = await this.change(personId, method.provider, (known) => {
      // Somebody's only card is the one they pay with.
      const isDefault = known.length === 0 || method.isDefault;
      const saved = { ...method, id: generateShortId(), isDefault, createdAt: now, updatedAt: now };
      const others = isDefault ? known.map((other) => ({ ...other, isDefault: false })) : known;
      return [[...others, saved], saved];
    });
    const country = getText(method.billingDetails, 'address.country');
    this.publish(Events.PAYMENT_METHOD_ADDED, added, { country, source });
    return added;
  }

  async remove(personId: string, provider: string, id: string): Promise<void> {
    const removed = await this.change(personId, provider, (known) => {
      const method = requireSaved(known, id);
      return [known.filter((saved) => saved !== method), method];
    });
    this.publish(Events.PAYMENT_METHOD_REMOVED, removed);
  }

  async update(personId: string, provider: string, id: string, changes: MethodChanges): Promise<SavedPaymentMethod> {
    const updated = await this.change(personId, provider, (known) => {
      const method = requireSaved(known, id);
      const next = { ...method, ...changes, updatedAt: new Date().toISOString() };
      return [known.map((saved) => (saved === method ? next : saved)), next];
    });
    this.publish(Events.PAYMENT_METHOD_UPDATED, updated);
    return updated;
  }

  /** One after the other: two at once would each write back what the other has changed. */
  private change(
    personId: string,
    provider: string,
    edit: (
      known: readonly SavedPaymentMethod[],
    ) => [methods: readonly SavedPaymentMethod[], touched: SavedPaymentMethod],
  ): Promise<SavedPaymentMethod> {
    return this.turns.take(personId, async () => {
      const all = await readAll(personId);
      const [methods, touched] = edit(all[provider] ?? []);
      const changed = { ...all, [provider]: methods };
      const { success } = await SecureStorageService.setPaymentCredential(personId, 'methods', changed);
      if (!success) throw unreadable('The saved payment methods can’t be stored');
      return touched;
    });
  }

  private publish(event: string, method: SavedPaymentMethod, more: object = {}): void {
    const { type, provider, brand, funding, expiryMonth, expiryYear, lastFourDigits: last4 } = method;
    const expiry = expiryMonth && expiryYear ? `${expiryMonth}/${expiryYear}` : undefined;
    const details = { brand, ...(event === Events.PAYMENT_METHOD_ADDED && { funding }), expiry, last4 };
    this.eventEmitter.emit<string>(event, { method: type, provider, details, ...more });
  }
}
