/** The form of the person's profile. Name, number and addresses have screens of their own behind their fields. */
import { formatMobileNumber } from '@/core/phone/digits';
import { formatPhone } from '@/core/phone/mobileNumber';
import { asText, getText } from '@/core/util/objects';
import { addressTypeOf } from '@/forms/catalogue/addressField';
import { getFieldUI } from '@/forms/catalogue/fieldInputs';
import type { FormDefinition } from '@/forms/definition/formDefinition';
import type { JsonSchema } from '@/forms/definition/jsonSchema';
import { InputType } from '@/forms/inputs/kit/inputTypes';
import { getAddressIcon } from '@/settings/person/addressTypes';
import { SPACING } from '@/shared/ui/theme/tokens';

const MOST_ADDRESSES = 5;

const ADDRESS: JsonSchema = { type: 'object' };

function shownNumber(value: unknown): string {
  const number = asText(value);
  return number ? formatPhone({ number: formatMobileNumber(number) }).formattedValue : '';
}

const NAMED_TYPES: ReadonlySet<unknown> = new Set(['home', 'work']);

/** By the name that the person gave it, else by what it is. */
function addressLabel(value: unknown): string {
  const type = addressTypeOf(value);
  return getText(value, 'label') || `i18n:places.address.type.${NAMED_TYPES.has(type) ? type : 'others'}`;
}

const addressIcon = (value: unknown) => ({
  name: getAddressIcon({ type: addressTypeOf(value) }),
  style: { marginRight: SPACING.sm },
});

const addressRow = (index: number) => [
  {
    ...getFieldUI('addressObject'),
    renderType: 'field',
    name: `addressList.${index}`,
    label: addressLabel,
    icon: addressIcon,
  },
];

const ADDRESSES = {
  renderType: 'section',
  elements: [
    {
      renderType: 'array',
      name: 'addressList',
      title: 'i18n:form.addresses',
      elements: [],
      arrayConfig: {
        template: addressRow,
        defaultValue: '',
        maxItems: MOST_ADDRESSES,
        addButtonLabel: 'i18n:places.address.add',
        showDeleteButton: false,
      },
    },
  ],
};

/** As it is read by somebody who has no address: an empty list says nothing. */
export const PROFILE_WITHOUT_ADDRESSES: FormDefinition = {
  name: 'profile',
  schema: {
    type: 'object',
    properties: {
      name: {},
      gender: {},
      birth: {},
      // Not checked: it is changed elsewhere, and here a short one would keep everything else from being saved.
      mobile: { type: 'string', title: 'i18n:form.mobile', pattern: undefined },
      email: {},
      addressList: { type: 'array', items: ADDRESS },
    },
    required: ['name', 'gender', 'birth'],
  },
  view: {
    elements: [
      {
        renderType: 'section',
        elements: ['name', { name: 'gender', clearable: false }, { name: 'birth', clearable: false }],
      },
      {
        renderType: 'section',
        elements: [
          {
            name: 'mobile',
            type: InputType.EXTENDED,
            label: 'i18n:form.mobile',
            inputConfigs: {
              extendedConfig: {
                source: { type: 'navigation', config: { screen: 'ChangeMobile' } },
                interactionMode: 'input',
                inputMapping: { formatter: shownNumber },
              },
            },
          },
          'email',
        ],
      },
    ],
  },
};

export const PROFILE_FORM: FormDefinition = {
  ...PROFILE_WITHOUT_ADDRESSES,
  view: { elements: [...(PROFILE_WITHOUT_ADDRESSES.view?.elements ?? []), ADDRESSES] },
};
