/**
 * What the app asks of its well-known fields, by name. A form names a field and may say more
 * about it; what it does not say holds from here.
 */
import type { JsonSchema } from '@/forms/definition/jsonSchema';

const text = (title: string, more: JsonSchema = {}): JsonSchema => ({
  type: 'string',
  title: `i18n:${title}`,
  default: '',
  ...more,
});
const choice = (title: string, initially: boolean): JsonSchema => ({
  type: 'boolean',
  title: `i18n:${title}`,
  default: initially,
});
const record = (title: string, more: JsonSchema = {}): JsonSchema => ({
  type: 'object',
  title: `i18n:${title}`,
  ...more,
});
/** Only a yes will do, and nobody has said anything at first. */
const CONSENT: JsonSchema = {
  type: ['boolean', 'null'],
  enum: [false, null, true],
  const: true,
  default: null,
  title: 'i18n:legal.terms',
};

/** A mobile barcode carrier, a citizen certificate, a company's number, or an e-mail address. */
const TAX_ID =
  '^(\\/([0-9A-Z.+-]{7})|([A-Z]{1}[A-Z0-9]{1}\\d{14})|(\\d{8})|([\\w.%+-]+@[A-Za-z0-9.-]+\\.[A-Za-z]{2,}))$';

export const fieldSchemas: Readonly<Partial<Record<string, JsonSchema>>> = {
  email: text('form.email', { format: 'email' }),
  mobile: text('form.mobile', { pattern: '^[0-9]{10,15}$' }),
  mobileOptIn: choice('form.optInMobile', true),
  phone: text('form.phone', { maxLength: 15 }),
  phoneOptIn: choice('form.optInPhone', true),
  emailOptIn: choice('form.optInEmail', true),
  postalOptIn: choice('form.optInPostal', true),
  familyName: text('form.familyName', { minLength: 1 }),
  givenName: text('form.givenName', { minLength: 1 }),
  alias: text('form.alias', { maxLength: 32 }),
  displayAs: record('form.displayAs'),
  gender: { type: ['string', 'null'], enum: ['f', 'm', null], default: null, title: 'i18n:form.gender' },
  birth: record('form.birth', { birthDate: { minAge: 13, maxAge: 100 } }),
  allDays: choice('place.24hr', false),
  password: text('form.password', { format: 'password' }),
  oldPassword: text('form.oldPassword', { format: 'password' }),
  newPassword: text('form.newPassword', { format: 'password' }),
  confirmPassword: text('form.confirmPassword', { format: 'password' }),
  address: text('form.address'),
  autoCompleteAddress: text('form.address'),
  addressObject: record('form.address'),
  addressName: text('form.addressName'),
  level: text('address.floor', { maxLength: 16 }),
  unitNo: text('form.unitNo'),
  postCode: text('form.postCode'),
  country: record('form.country'),
  cardName: text('card.name', { maxLength: 128 }),
  // The code behind the number is another matter: its blanks are what a reader reads.
  cardNumber: record('card.number', { properties: { number: { type: 'string' } } }),
  displayName: text('form.name', { format: 'name', maxLength: 64 }),
  startTime: { type: 'string', format: 'date-time', title: 'i18n:form.joinDate' },
  endTime: {
    type: 'string',
    format: 'date-time',
    title: 'i18n:form.expireDate',
    dateAfter: { $data: '1/startTime', label: 'i18n:form.joinDate' },
  },
  policy: CONSENT,
  agreement: CONSENT,
  bioAuth: choice('preference.bioAuth', true),
  specialInstruction: text('fulfill.instructions', { maxLength: 64 }),
  packaging: { type: 'string', title: 'i18n:bag.gift.packaging' },
  giftMessage: text('bag.gift.message', { maxLength: 128 }),
  note: text('form.note', { maxLength: 128 }),
  name: record('form.name'),
  companyName: text('form.companyName', { maxLength: 128 }),
  jobTitle: text('form.jobTitle', { maxLength: 128 }),
  taxId: text('form.taxid', { pattern: TAX_ID, maxLength: 64 }),
  openingHours: { type: 'array', title: 'i18n:place.hours' },
};

/** By own names only: a form may ask for "constructor". */
export const getFieldSchema = (name: string): JsonSchema | undefined =>
  Object.hasOwn(fieldSchemas, name) ? fieldSchemas[name] : undefined;
