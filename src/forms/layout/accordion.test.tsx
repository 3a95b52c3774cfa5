import { act, fireEvent, screen, within } from '@testing-library/react-native';
import { useImperativeHandle } from 'react';
import { Pressable } from 'react-native';
import { globalI18nManager } from '@/core/i18n/manager';
import { Form } from '@/forms/Form';
import { OrvikField } from '@/forms/fields/OrvikField';
import { DEFAULT_VALIDATE_RESULT, type InputProps } from '@/forms/inputs/kit/contract';
import { draw } from '@/shared/ui/testing/draw';
import { FormSection } from './FormSection';

beforeAll(() => globalI18nManager.init());
beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

/** Chooses the first option. */
function Choice({ ref, name, value, onChange }: InputProps) {
  useImperativeHandle(ref, () => ({
    focus: () => undefined,
    blur: () => undefined,
    isFocused: () => false,
    clear: () => undefined,
    validate: () => DEFAULT_VALIDATE_RESULT,
    format: () => ({ formattedValue: '' }),
    getValue: () => value,
  }));
  return <Pressable accessibilityRole="radio" accessibilityLabel={`first ${name}`} onPress={() => onChange?.('a')} />;
}

const OPTIONS = { optionsConfig: { options: [{ value: 'a', label: 'Large' }] } };
const head = (name: string | RegExp) => screen.getByRole('button', { name });
const openFields = () => screen.queryAllByRole('radio').map((choice) => choice.props.accessibilityLabel);
const wait = (ms: number) => act(async () => jest.advanceTimersByTime(ms));

it('leads from one choice to the next that is still to be made', async () => {
  const opened: string[] = [];
  draw(
    <Form defaultValues={{ milk: 'a' }}>
      <FormSection accordion onAccordionExpandedChange={(name) => opened.push(name)}>
        {['size', 'milk', 'syrup'].map((name) => (
          <OrvikField
            key={name}
            name={name}
            label={name}
            type="radioList"
            inputConfigs={OPTIONS}
            inputComponent={Choice}
          />
        ))}
      </FormSection>
    </Form>,
  );
  expect(openFields()).toEqual(['first size']);
  expect(within(head(/^milk/)).getByText('Large')).toBeTruthy();

  await act(async () => fireEvent.press(screen.getByLabelText('first size')));
  await wait(1000);
  expect(openFields()).toEqual(['first syrup']);
  expect(opened).toEqual(['syrup']);

  await act(async () => fireEvent.press(head(/^size/)));
  await wait(1000);
  expect(openFields()).toEqual(['first size']);
});
