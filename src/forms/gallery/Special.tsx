/** The gallery's page of inputs with a choice, a helper or a layout of their own behind them. */
import { useState } from 'react';
import { type PartyServices, setPartyServices } from '@/core/services';
import { Form } from '@/forms/Form';
import { OrvikField } from '@/forms/fields/OrvikField';
import { FormSection } from '@/forms/layout/FormSection';
import { Section } from '@/shared/ui/gallery/parts';
import { PLAYED_ADDRESSES } from './playedAddresses';

export default function Special() {
  // The gallery runs without the signed-in mode, which looks addresses up.
  useState(() => setPartyServices({ locationService: PLAYED_ADDRESSES } as unknown as PartyServices));
  return (
    <>
      <Section title="Phone">
        <Form defaultValues={{ filled: '6591234567', fixed: '60123456789' }}>
          <FormSection>
            <OrvikField name="empty" type="mobile" label="Mobile number" />
            <OrvikField
              name="filled"
              type="mobile"
              label="With neighbours first"
              inputConfigs={{ phoneConfig: { preferredCountries: ['SG', 'MY', 'ID'] } }}
            />
            <OrvikField name="home" type="tel" label="Number at home" inputConfigs={{ phoneConfig: LANDLINE }} />
            <OrvikField name="fixed" type="tel" label="Cannot be changed" readOnly />
          </FormSection>
        </Form>
      </Section>
      <Section title="Address">
        <Form defaultValues={{ old: '12 Harbour Lane, Singapore' }}>
          <FormSection>
            <OrvikField name="address" type="address" label="Address" inputConfigs={{ addressConfig: ADDRESS }} />
            <OrvikField name="postCode" label="Postal code" />
            <OrvikField name="country" label="Country or region" />
            <OrvikField name="old" type="address" label="Known already" />
          </FormSection>
        </Form>
      </Section>
      <Section title="Select">
        <Form defaultValues={{ size: 'm' }}>
          <FormSection>
            <OrvikField name="size" type="select" label="Size" inputConfigs={{ selectConfig: { data: SIZES } }} />
            <OrvikField name="other" type="select" label="Nothing chosen" inputConfigs={{ selectConfig: GROUPED }} />
            <OrvikField name="row" type="select" label="One of many" inputConfigs={{ selectConfig: { data: ROWS } }} />
            <OrvikField
              name="own"
              type="select"
              label="In the phone's own sheet"
              inputConfigs={{ selectConfig: { ...GROUPED, mode: 'nativeList' } }}
            />
            <OrvikField name="none" type="select" label="Nothing to choose" />
          </FormSection>
        </Form>
      </Section>
      <Section title="Codes and amounts">
        <Form
          defaultValues={{ card: { number: '2790001234567', barcode: '0279', barcodeType: 'QRCODE' }, price: 1234.5 }}
        >
          <FormSection>
            <OrvikField name="card" type="cardNumber" label="Card number" />
            <OrvikField name="newCard" type="cardNumber" label="Card number" />
            <OrvikField name="code" type="barcode" label="Code" />
            <OrvikField
              name="price"
              type="money"
              label="Amount"
              inputConfigs={{ currencyConfig: { currency: 'SGD' } }}
            />
            <OrvikField name="yen" type="money" label="In yen" inputConfigs={{ currencyConfig: { currency: 'JPY' } }} />
          </FormSection>
        </Form>
      </Section>
      <Section title="Chosen elsewhere">
        <Form defaultValues={{ hours: 'Every day' }}>
          <FormSection>
            <OrvikField
              name="hours"
              type="extended"
              label="Opening hours"
              inputConfigs={{ extendedConfig: { source: { type: 'navigation', config: { screen: 'OpeningHours' } } } }}
            />
            <OrvikField
              name="tax"
              type="extended"
              label="Tax ID"
              suffix={{ name: 'scan-anything' }}
              inputConfigs={{ extendedConfig: { source: { type: 'scanner' }, interactionMode: 'suffix' } }}
            />
          </FormSection>
        </Form>
      </Section>
    </>
  );
}

const LANDLINE = { placeholderNumberType: 'FIXED_LINE', validationNumberTypes: ['FIXED_LINE'] };

const ADDRESS = {
  fieldMappings: { postCode: 'postCode', country: { field: 'country', transform: 'countryName' } },
};

const SIZES = [
  { value: 's', label: 'Small' },
  { value: 'm', label: 'Medium' },
  { value: 'l', label: 'Large, which does not fit into every bag that people carry' },
];

const ROWS = Array.from({ length: 200 }, (_, index) => ({ value: index, label: `Row ${index + 1}` }));

const GROUPED = {
  mode: 'list',
  data: SIZES.map((size, index) => ({ ...size, kind: index < 2 ? 'a' : 'b' })),
  grouping: {
    field: 'kind',
    sections: [
      { key: 'a', title: 'In every store' },
      { key: 'b', title: 'In some stores' },
    ],
  },
};
