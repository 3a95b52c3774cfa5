/** How the app's well-known fields are entered, by name; a form may change any of it for itself. */
import { asText, isObject } from '@/core/util/objects';
import { getCodeScanner } from '@/forms/codeScanner';
import type { FieldProps } from '@/forms/fields/fieldProps';
import type { ExtendedConfig, SwitchConfig } from '@/forms/inputs/kit/inputConfigs';
import { InputType } from '@/forms/inputs/kit/inputTypes';
import type { FieldRule, RuleCondition } from '@/forms/rules/rule';
import { getAddressIcon } from '@/settings/person/addressTypes';
import { getDisplayName } from '@/settings/person/names';
import { ADDRESS_CONFIG, addressTypeOf } from './addressField';

interface FieldUI extends Omit<FieldProps, 'name' | 'value' | 'onChange'> {
  readonly type: InputType;
  readonly rule?: FieldRule;
}

const WORDS = { type: InputType.TEXT, autoCapitalize: 'words' } as const;
const NEXT = { returnKeyType: 'next', autoCorrect: false } as const;

/** A long text; the return key waits for something to send. */
const remark = (maxLength: number, autoCapitalize: FieldUI['autoCapitalize']): FieldUI => ({
  type: InputType.TEXTAREA,
  autoCapitalize,
  maxLength,
  multiline: true,
  enablesReturnKeyAutomatically: true,
  autoComplete: 'off',
});

const switchWith = (switchConfig: SwitchConfig): FieldUI => ({
  type: InputType.SWITCH,
  labelLayout: 'none',
  inputConfigs: { switchConfig },
});
const optIn = (label: string): FieldUI => switchWith({ label: `i18n:form.${label}`, labelPosition: 'left' });

/** The whole field opens a screen that gives the value. */
const fromScreen = (screen: string, inputMapping?: ExtendedConfig['inputMapping']): FieldUI => ({
  type: InputType.EXTENDED,
  inputConfigs: {
    extendedConfig: { source: { type: 'navigation', config: { screen } }, interactionMode: 'input', inputMapping },
  },
});

const isFilled = (name: string): RuleCondition => ({
  type: 'SCHEMA',
  scope: `#/properties/${name}`,
  schema: { type: 'string', minLength: 1 },
});
const PAIRS_OF_NAMES = [
  ['familyName', 'givenName'],
  ['familyName', 'alias'],
  ['givenName', 'alias'],
];
/** There is an order to choose once there are two names. */
const WITH_TWO_NAMES: FieldRule = {
  effect: 'ENABLE',
  condition: {
    type: 'OR',
    conditions: PAIRS_OF_NAMES.map((pair) => ({ type: 'AND', conditions: pair.map(isFilled) })),
  },
};

function formatName(value: unknown): string {
  if (!isObject(value)) return asText(value) ?? '';
  const { givenName, familyName, alias, nameOrder } = value;
  return getDisplayName({
    givenName: asText(givenName),
    familyName: asText(familyName),
    alias: asText(alias),
    nameOrder: asText(nameOrder),
  });
}

export const fieldUIDefinitions: Readonly<Partial<Record<string, FieldUI>>> = {
  email: { type: InputType.EMAIL, keyboardType: 'email-address', autoCapitalize: 'none' },
  mobile: { type: InputType.MOBILE, keyboardType: 'phone-pad', autoComplete: 'tel' },
  mobileOptIn: optIn('optInMobile'),
  phone: { type: InputType.TEL, keyboardType: 'phone-pad', maxLength: 15, autoComplete: 'tel', ...NEXT },
  phoneOptIn: optIn('optInPhone'),
  emailOptIn: optIn('optInEmail'),
  postalOptIn: optIn('optInPostal'),
  familyName: { ...WORDS, autoComplete: 'family-name' },
  givenName: { ...WORDS, autoComplete: 'given-name' },
  alias: { ...WORDS, maxLength: 32, returnKeyType: 'next', enablesReturnKeyAutomatically: true },
  displayAs: {
    type: InputType.TOGGLE,
    rule: WITH_TWO_NAMES,
    inputConfigs: {
      toggleConfig: {
        toggles: [
          { value: 'familyName,givenName', label: 'i18n:form.familyNameFirst' },
          { value: 'givenName,familyName', label: 'i18n:form.givenNameFirst' },
        ],
        toggleButton: { icon: { name: 'name-switch', type: 'tesvo' }, size: 'md' },
      },
    },
  },
  gender: {
    type: InputType.SELECT,
    inputConfigs: {
      selectConfig: {
        data: [
          { label: 'i18n:form.female', value: 'f' },
          { label: 'i18n:form.male', value: 'm' },
        ],
      },
    },
  },
  birth: { type: InputType.DATE },
  password: { type: InputType.PASSWORD },
  oldPassword: { type: InputType.PASSWORD },
  newPassword: { type: InputType.PASSWORD, autoComplete: 'new-password' },
  confirmPassword: { type: InputType.PASSWORD, autoComplete: 'new-password' },
  address: { type: InputType.TEXTAREA, autoCapitalize: 'words', multiline: true, autoComplete: 'street-address' },
  autoCompleteAddress: { type: InputType.ADDRESS },
  addressObject: {
    type: InputType.EXTENDED,
    labelLayout: 'left',
    icon: (value) => ({ name: getAddressIcon({ type: addressTypeOf(value) }), type: 'tesvo' }),
    inputConfigs: { extendedConfig: ADDRESS_CONFIG },
  },
  addressName: WORDS,
  level: { type: InputType.TEXT, keyboardType: 'number-pad', maxLength: 16, ...NEXT },
  unitNo: { type: InputType.TEXT },
  postCode: { type: InputType.TEXT, autoComplete: 'postal-code' },
  country: fromScreen('CountrySelector'),
  cardName: { ...WORDS, maxLength: 128, returnKeyType: 'next', enablesReturnKeyAutomatically: true },
  cardNumber: { type: InputType.CARD_NUMBER },
  displayName: { ...WORDS, maxLength: 64, autoComplete: 'name' },
  startTime: { type: InputType.DATE, clearable: true, inputConfigs: { dateTimeConfig: { timeStamp: 'start' } } },
  endTime: { type: InputType.DATE, clearable: true, inputConfigs: { dateTimeConfig: { timeStamp: 'end' } } },
  policy: {
    type: InputType.AGREEMENT,
    label: 'i18n:legal.terms',
    labelLayout: 'none',
    inputConfigs: {
      agreementConfig: {
        displayMode: 'checkbox',
        label: 'i18n:form.agreePolicy',
        labelPosition: 'right',
        urlLink: { key: 'policy', text: 'i18n:legal.terms' },
      },
    },
  },
  agreement: {
    type: InputType.AGREEMENT,
    label: 'i18n:legal.terms',
    labelLayout: 'none',
    inputConfigs: { agreementConfig: { displayMode: 'inline', label: 'i18n:legal.terms', mustRead: false } },
  },
  bioAuth: { type: InputType.SWITCH, inputConfigs: { switchConfig: { labelPosition: 'left' } } },
  specialInstruction: remark(64, 'words'),
  packaging: { type: InputType.SELECT },
  giftMessage: { type: InputType.TEXTAREA, autoCapitalize: 'sentences', maxLength: 128, multiline: true },
  note: remark(128, 'sentences'),
  name: fromScreen('EditName', { formatter: formatName }),
  companyName: { ...WORDS, maxLength: 128, autoComplete: 'organization' },
  jobTitle: { ...WORDS, maxLength: 128, autoComplete: 'organization-title' },
  taxId: {
    type: InputType.EXTENDED,
    autoCapitalize: 'none',
    autoCorrect: false,
    maxLength: 64,
    suffix: { name: 'scan-anything', type: 'tesvo' },
    inputConfigs: {
      extendedConfig: {
        source: { type: 'scanner', config: { beforeNavigate: () => getCodeScanner().mayOpen() } },
        valueMapping: { path: 'value' },
        interactionMode: 'suffix',
      },
    },
  },
  openingHours: fromScreen('OpeningHours'),
};

export const getFieldUI = (name: string): FieldUI | undefined =>
  Object.hasOwn(fieldUIDefinitions, name) ? fieldUIDefinitions[name] : undefined;
