import { act, fireEvent, screen } from '@testing-library/react-native';
import { createRef, useState } from 'react';
import { emitSystemEvent } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { globalI18nManager } from '@/core/i18n/manager';
import { OrvikField } from '@/forms/fields/OrvikField';
import { BaseForm, type FormHandle } from '@/forms/form/BaseForm';
import { showBrowser } from '@/shared/ui/browser/showBrowser';
import { draw } from '@/shared/ui/testing/draw';
import { parseTemplate } from './agreement/linkTemplate';
import type { InputHandle, InputProps } from './kit/contract';
import { OrvikInput } from './OrvikInput';

jest.mock('@/shared/ui/browser/showBrowser', () => ({ showBrowser: jest.fn(async () => undefined) }));
const opened = jest.mocked(showBrowser);

beforeAll(() => globalI18nManager.init());
beforeEach(() => opened.mockClear());

const input = createRef<InputHandle>();
function Owned(props: InputProps) {
  const [value, setValue] = useState(props.value);
  return <OrvikInput ref={input} {...props} value={value} onChange={setValue} />;
}
const show = (props: InputProps) => draw(<Owned {...props} />);
const press = (name: string) => fireEvent.press(screen.getByText(name));
const value = () => input.current?.getValue();

const OPTIONS = [
  { value: 'a', label: 'Ann', disabled: true },
  { value: { x: 1, y: 2 }, label: 'Bob' },
  { value: 3, label: 'Cid', unavailable: true },
  { value: 4, label: 'Dan' },
  { value: 5, label: 'Eve' },
];
const optionsConfig = { options: OPTIONS };

describe('a list of several choices', () => {
  it('keeps the order of choosing, knows records by their members, and lists blocked options last', () => {
    show({ type: 'checkboxList', value: [4, { y: 2, x: 1 }], inputConfigs: { optionsConfig } });
    expect(screen.getAllByRole('checkbox').map((row) => row.props.accessibilityState?.disabled ?? false)).toEqual([
      false,
      false,
      false,
      true,
      true,
    ]);
    press('Bob');
    press('Eve');
    press('Ann');
    press('Cid');
    expect(value()).toEqual([4, 5]);
    expect(input.current?.format().formattedValue).toBe('Dan, Eve');
  });

  it.each(['checkboxList', 'switchList'] as const)('%s: takes no more than its limit, but lets go', (type) => {
    show({ type, value: 4, maxLength: 1, inputConfigs: { optionsConfig } });
    press('Eve');
    expect(value()).toEqual([4]);
    press('Dan');
    press('Eve');
    expect(value()).toEqual([5]);
  });

  it('changes nothing while it is only shown', () => {
    show({ type: 'checkboxList', value: [4], readOnly: true, inputConfigs: { optionsConfig } });
    press('Dan');
    act(() => input.current?.clear());
    expect(value()).toEqual([4]);
  });
});

it('writes a segment’s own value, not its text', () => {
  show({ type: 'radioList', value: 4, inputConfigs: { optionsConfig: { ...optionsConfig, variant: 'segment' } } });
  press('Eve');
  expect(value()).toBe(5);
});

it('takes the next toggle in turn, and the first after the last or after an unknown value', () => {
  const toggles = ['A', 'B'].map((name) => ({ value: name, label: name }));
  show({ type: 'toggle', value: '?', testID: 'it', inputConfigs: { toggleConfig: { toggles } } });
  const seen = [1, 2, 3].map(() => {
    fireEvent.press(screen.getByTestId('it-toggle-area'));
    return value();
  });
  expect(seen).toEqual(['A', 'B', 'A']);
});

it('shows the slider where the form says, also after a reset', () => {
  const sliderConfig = { options: OPTIONS.slice(3) };
  const slider = (at: unknown) => <OrvikInput type="slider" value={at} inputConfigs={{ sliderConfig }} />;
  const { rerender } = draw(slider(5));
  const position = () =>
    screen.getByRole('slider').props.accessibilityValue?.text ?? screen.getByRole('slider').props['aria-valuetext'];
  expect(position()).toBe('Eve');
  rerender(slider(4));
  expect(position()).toBe('Dan');
});

it('takes the first step of a slider, too, on which it stands before anybody has chosen', () => {
  show({ type: 'slider', inputConfigs: { sliderConfig: { options: OPTIONS.slice(3) } } });
  fireEvent(screen.getByRole('slider'), 'accessibilityAction', { nativeEvent: { actionName: 'decrement' } });
  expect(value()).toBe(4);
});

describe('an agreement', () => {
  const form = createRef<FormHandle>();
  const showForm = (...urls: (string | undefined)[]) =>
    draw(
      <BaseForm formRef={form} defaultValues={{}}>
        {urls.map((url, index) => (
          <OrvikField
            key={url ?? 'none'}
            name={`terms${index}`}
            required
            type="agreement"
            inputConfigs={{ agreementConfig: { label: `Terms ${index}`, url } }}
          />
        ))}
      </BaseForm>,
    );
  const idOf = (call: number) => opened.mock.calls[call]?.[0].toolbar?.agreementId ?? '';
  const answer = (call: number, result: 'agree' | 'cancel') =>
    act(async () => emitSystemEvent(Events.AGREEMENT_RESULT, { agreementId: idOf(call), result }));

  it('is asked for one after the other when the form is submitted', async () => {
    showForm('https://a.example', 'https://b.example');
    let result: unknown;
    await act(async () => void form.current?.submit().then((answered) => (result = answered)));
    expect(opened).toHaveBeenCalledTimes(1);
    await act(async () => emitSystemEvent(Events.AGREEMENT_RESULT, { agreementId: 'another', result: 'cancel' }));
    await answer(0, 'agree');
    expect(opened).toHaveBeenCalledTimes(2);
    await answer(1, 'cancel');
    expect(result).toEqual({ success: false, cancelledAgreement: true });
    expect(form.current?.getValues()).toMatchObject({ terms0: true });
  });

  it.each([
    ['www.brand.test/terms', 'https://www.brand.test/terms'],
    ['brand.test:8443/terms', 'https://brand.test:8443/terms'],
    ['https://brand.test/our terms', 'https://brand.test/our%20terms'],
    [' https://brand .test/terms', 'https://brand.test/terms'],
    ['https://', 'about:blank'],
  ])('shows its document at %s', async (url, shown) => {
    showForm(url);
    await act(async () => void form.current?.submit());
    expect(opened).toHaveBeenCalledWith(expect.objectContaining({ url: shown }));
  });

  it('without a document is no consent', async () => {
    showForm(undefined);
    let result: unknown;
    await act(async () => {
      result = await form.current?.submit();
    });
    expect(result).toEqual({ success: false });
    expect(form.current?.getValues().terms0).not.toBe(true);
  });

  it.each(['goes away', 'is asked again'])('answers no when it %s', async (event) => {
    const { unmount } = showForm('https://a.example');
    let result: unknown;
    await act(async () => void form.current?.submit().then((answered) => (result = answered)));
    if (event === 'goes away') unmount();
    else fireEvent.press(screen.getByText('Terms 0'));
    await act(async () => undefined);
    expect(result).toEqual({ success: false, cancelledAgreement: true });
  });
});

it.each([
  ['I take {{ a }} and {{b}}', [{ text: 'I take ' }, { key: 'a' }, { text: ' and ' }, { text: '{{b}}' }]],
  ['{{}} {{ }}', [{ text: '{{}} ' }, { text: '{{ }}' }]],
  ['{{a}}{{a}}', [{ key: 'a' }, { key: 'a' }]],
])('reads the links of "%s"', (template, segments) => {
  expect(parseTemplate(template, new Set(['a']))).toEqual(segments);
});
