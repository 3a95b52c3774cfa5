/** The gallery's page of the inputs that people choose, tick and count with. */
import { useState } from 'react';
import { View } from 'react-native';
import { Form } from '@/forms/Form';
import type { FieldProps } from '@/forms/fields/fieldProps';
import { OrvikField } from '@/forms/fields/OrvikField';
import type { NestedRequest } from '@/forms/inputs/kit/inputConfigs';
import { StepperControls } from '@/forms/inputs/stepper/StepperControls';
import { Section } from '@/shared/ui/gallery/parts';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

export default function Inputs() {
  return (
    <>
      {Object.entries(GROUPS).map(([title, fields]) => (
        <Section key={title} title={title}>
          <Fields fields={fields} />
        </Section>
      ))}
      <Section title="Counting by typing">
        <Counted start={3} />
        <Counted start={11.5} currency="SGD" />
      </Section>
    </>
  );
}

function Counted({ start, currency }: { readonly start: number; readonly currency?: string }) {
  const [value, setValue] = useState<number | null>(start);
  const step = (by: number) => () => setValue((before) => Math.max((before ?? 0) + by, 0));
  return (
    <StepperControls
      {...{ value, currency }}
      editable
      continuousPress
      onValueChange={setValue}
      onDecrement={step(-1)}
      onIncrement={step(1)}
    />
  );
}

function Fields({ fields }: { readonly fields: readonly FieldProps[] }) {
  const { spacing } = useTheme();
  return (
    <Form variant="traditional">
      <View style={{ gap: spacing.lg }}>
        {fields.map((field) => (
          <Owned key={field.label as string} {...field} />
        ))}
      </View>
    </Form>
  );
}

function Owned(props: FieldProps) {
  const [value, setValue] = useState(props.value);
  return <OrvikField {...props} value={value} onChange={setValue} />;
}

const PICTURE =
  'data:image/svg+xml;utf8,%3Csvg%20xmlns%3D%22http%3A//www.w3.org/2000/svg%22%20viewBox%3D%220%200%204%203%22%3E%3Crect%20width%3D%224%22%20height%3D%223%22%20fill%3D%22%23b5651d%22/%3E%3C/svg%3E';

const MILKS = [
  { value: 'oat', label: 'Oat milk', tip: '+0.50' },
  { value: 'soy', label: 'Soy milk', sublabel: 'Unsweetened' },
  { value: 'almond', label: 'Almond milk', unavailable: true, tag: 'Sold out', tagVariant: 'error' },
  { value: 'cow', label: 'Whole milk' },
] as const;
const SIZES = [
  { value: 's', label: 'Small' },
  { value: 'm', label: 'Medium' },
  { value: 'l', label: 'Large' },
  { value: 'xl', label: 'Extra large' },
];
const DRINKS = [
  { value: 'latte', label: 'Caffè latte', tip: '$5.20', image: PICTURE },
  { value: 'mocha', label: 'White chocolate mocha with cream', tip: '$6.80', image: PICTURE, tag: '2 left' },
  { value: 'tea', label: 'Tea', tip: '$3.90', image: PICTURE, unavailable: true },
];

const SIZED = DRINKS.map((drink) => ({ ...drink, nested: { fields: [{ key: 'size' }] } }));
/** In place of the sheet in which a size is chosen: one of the next size is added each time. */
let chosen = 0;
async function chooseSize({ existingConfig, isEditMode }: NestedRequest) {
  chosen += 1;
  const next = { formValues: { size: SIZES[chosen % SIZES.length]?.label } };
  return isEditMode && existingConfig ? [{ formValues: existingConfig }, next] : [next];
}

const OPEN = { open: { time: '0900' }, close: { time: '1700' } };
const HOURS = {
  periods: [1, 2, 3, 4, 5].map((day) => ({ open: { ...OPEN.open, day }, close: { ...OPEN.close, day } })),
};

const GROUPS: Readonly<Record<string, readonly FieldProps[]>> = {
  'Agreements and ticks': [
    {
      label: 'Terms',
      type: 'agreement',
      inputConfigs: { agreementConfig: { label: 'Terms of use', url: 'https://example.com/terms', mustRead: true } },
    },
    {
      label: 'Privacy',
      type: 'agreement',
      inputConfigs: {
        agreementConfig: {
          displayMode: 'checkbox',
          label: 'I have read the {{policy}} and agree to it',
          urlLink: { key: 'policy', text: 'privacy policy' },
          url: 'https://example.com/privacy',
        },
      },
    },
    { label: 'News', type: 'checkbox', value: true, inputConfigs: { checkboxConfig: { label: 'Send me news' } } },
    { label: 'Messages', type: 'switch', value: true, inputConfigs: { switchConfig: { label: 'By text message' } } },
    {
      label: 'Name order',
      type: 'toggle',
      value: 'a',
      inputConfigs: {
        toggleConfig: {
          toggles: [
            { value: 'a', label: 'Family name first' },
            { value: 'b', label: 'Given name first' },
          ],
        },
      },
    },
  ],
  Moments: [
    { label: 'Birthday', type: 'date', value: { year: 1990, month: 2, day: 28 }, schema: { type: 'object' } },
    {
      label: 'Day',
      type: 'date',
      placeholder: 'Choose a day',
      inputConfigs: { dateTimeConfig: { displayMode: 'calendar' } },
    },
    { label: 'Opens at', type: 'time', value: '0937', inputConfigs: { dateTimeConfig: { timeInterval: 15 } } },
    { label: 'Reminder', type: 'datetime', placeholder: 'None' },
    {
      label: 'Pickup',
      type: 'slot',
      placeholder: 'Choose a time',
      inputConfigs: { slotConfig: { availability: HOURS } },
    },
    { label: 'Pickup soon', type: 'slot', inputConfigs: { slotConfig: { availability: HOURS, maxDays: 7 } } },
  ],
  Counting: [
    { label: 'Guests', type: 'stepper', value: 2, min: 1, max: 12 },
    {
      label: 'Coffees',
      type: 'quantityList',
      value: [{ option: 'latte', quantity: 2 }],
      maxLength: 4,
      inputConfigs: { quantityListConfig: { options: DRINKS } },
    },
    {
      label: 'Coffees beside each other',
      type: 'quantityList',
      value: [{ option: 'latte', quantity: 12 }],
      inputConfigs: { quantityListConfig: { options: DRINKS, direction: 'carousel' } },
    },
    {
      label: 'Milk',
      type: 'quantityList',
      value: [{ option: 'soy', quantity: 1 }],
      inputConfigs: { quantityListConfig: { options: MILKS } },
    },
  ],
  Bundles: [
    {
      label: 'Add-ons',
      type: 'dynamicList',
      inputConfigs: { dynamicListConfig: { options: DRINKS, unique: false, maxPerOption: 3 } },
    },
    {
      label: 'Drinks with a size',
      type: 'dynamicList',
      inputConfigs: { dynamicListConfig: { options: SIZED, unique: false, onConfigureNested: chooseSize } },
    },
    {
      label: 'The only extra',
      type: 'dynamicList',
      inputConfigs: { dynamicListConfig: { options: DRINKS.slice(1, 2), unique: false, fullWidthSingle: true } },
    },
  ],
  Lists: [
    {
      label: 'Extras',
      type: 'checkboxList',
      value: ['oat'],
      maxLength: 2,
      inputConfigs: { optionsConfig: { options: MILKS } },
    },
    { label: 'Size', type: 'radioList', value: 'm', inputConfigs: { optionsConfig: { options: SIZES } } },
    {
      label: 'Size as chips',
      type: 'radioList',
      value: 'm',
      inputConfigs: { optionsConfig: { options: SIZES, variant: 'chip', direction: 'horizontal' } },
    },
    {
      label: 'Size as segments',
      type: 'radioList',
      value: 'm',
      inputConfigs: { optionsConfig: { options: SIZES.slice(0, 3), variant: 'segment' } },
    },
    { label: 'News by', type: 'switchList', value: ['oat'], inputConfigs: { optionsConfig: { options: MILKS } } },
    { label: 'Size on a slider', type: 'slider', value: 'm', inputConfigs: { sliderConfig: { options: SIZES } } },
    {
      label: 'Fixed',
      type: 'radioList',
      value: 'm',
      readOnly: true,
      inputConfigs: { optionsConfig: { options: SIZES } },
    },
    {
      label: 'Disabled',
      type: 'checkboxList',
      value: ['oat'],
      editable: false,
      inputConfigs: { optionsConfig: { options: MILKS.slice(0, 2) } },
    },
    {
      label: 'Drinks',
      type: 'checkboxList',
      value: ['latte'],
      inputConfigs: { optionsConfig: { options: DRINKS } },
    },
  ],
};
