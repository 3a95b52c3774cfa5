/** Saved payment methods of the previous app generation, by provider, in the form that they have now. */
import { generateShortId } from '@/core/util/ids';
import { asText, isObject, type PlainObject } from '@/core/util/objects';

const partOf = (value: unknown): PlainObject => (isObject(value) ? value : {});

function displayNameOf({ name, brand, last4 }: PlainObject): string {
  const digits = asText(last4);
  const maker = digits && asText(brand);
  const label = maker ? maker.charAt(0).toUpperCase() + maker.slice(1) : 'Card';
  return asText(name) || `${label} ••••${digits || '????'}`;
}

function billingDetailsOf({ profile }: PlainObject): PlainObject | undefined {
  if (!isObject(profile)) return undefined;
  const { fullName: name, phone, email, address } = profile;
  const { street: line1, city, state, postCode: postalCode, country } = partOf(address);
  return { name, phone, email, ...(isObject(address) && { address: { line1, city, state, postalCode, country } }) };
}

function convertMethod(method: PlainObject, provider: string, isDefault: boolean, now: Date): PlainObject {
  const { createdAt } = method;
  const { month: expiryMonth, year: expiryYear } = partOf(method.expiry);
  return {
    id: generateShortId(),
    type: method.type,
    provider: method.provider ?? provider,
    displayName: displayNameOf(method),
    brand: asText(method.brand),
    lastFourDigits: asText(method.last4),
    expiryMonth,
    expiryYear,
    funding: method.funding,
    country: method.country,
    paymentMethodId: method.id,
    customerId: method.customerId,
    billingDetails: billingDetailsOf(method),
    isDefault,
    createdAt: typeof createdAt === 'string' || typeof createdAt === 'number' ? new Date(createdAt) : now,
    updatedAt: now,
  };
}

export function convertPaymentMethods(byProvider: PlainObject): PlainObject {
  const now = new Date();
  const convert = ([provider, methods]: [string, unknown]): [string, unknown] => [
    provider,
    Array.isArray(methods)
      ? methods.filter(isObject).map((method, index) => convertMethod(method, provider, index === 0, now))
      : methods,
  ];
  return Object.fromEntries(Object.entries(byProvider).map(convert));
}

/** Adds the older methods that the present ones lack. A provider keeps its default. */
export function withOlderMethods(present: PlainObject, older: PlainObject): PlainObject {
  const merge = ([provider, methods]: [string, unknown]): [string, unknown] => {
    const known = present[provider];
    if (!Array.isArray(known) || !Array.isArray(methods)) return [provider, known ?? methods];
    const isKnown = ({ paymentMethodId }: PlainObject): boolean =>
      known.some((method: PlainObject) => method.paymentMethodId === paymentMethodId);
    const hasDefault = known.some((method: PlainObject) => method.isDefault);
    const missing = methods.filter((method: PlainObject) => !isKnown(method));
    return [provider, [...known, ...missing.map((method) => (hasDefault ? { ...method, isDefault: false } : method))]];
  };
  return { ...present, ...Object.fromEntries(Object.entries(older).map(merge)) };
}
