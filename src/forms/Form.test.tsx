import { act, fireEvent, screen, waitFor, within } from '@testing-library/react-native';
import { type ReactElement, useEffect } from 'react';
import { globalI18nManager } from '@/core/i18n/manager';
import { resetGlobalThrottle } from '@/shared/ui/primitives/tapGuard';
import { draw } from '@/shared/ui/testing/draw';
import type { FormDefinition } from './definition/formDefinition';
import { Form, type FormProps } from './Form';
import { OrvikField } from './fields/OrvikField';
import type { FormHandle } from './form/BaseForm';
import { useFormScope } from './form/formScope';
import { useFormSettings } from './form/formSettings';
import { useSectionContext } from './form/sectionContext';
import type { InputProps } from './inputs/kit/contract';
import { INPUT_TYPE_CONFIG_MAP } from './inputs/kit/inputTypes';
import { OrvikInput } from './inputs/OrvikInput';
import { FormButtons } from './layout/FormButtons';
import { FormSection } from './layout/FormSection';
import { useUIRules } from './rules/UIRulesProvider';

beforeAll(() => globalI18nManager.init());
beforeEach(resetGlobalThrottle);

const show = (element: ReactElement) => draw(element);
const entry = (name: string) => screen.getByLabelText(name);
const type = (name: string, text: string) => act(async () => fireEvent.changeText(entry(name), text));
const leave = (name: string) => act(async () => fireEvent(entry(name), 'blur'));
const press = (name: string) =>
  act(async () => {
    resetGlobalThrottle();
    fireEvent.press(screen.getByRole('button', { name }));
  });

const CONTACT: FormDefinition = {
  schema: {
    required: ['givenName'],
    properties: { givenName: {}, email: {}, guests: { type: 'integer', title: 'Guests' } },
  },
  view: { elements: [{ renderType: 'section', elements: ['givenName', 'email', 'guests'] }] },
};

function showForm(props: FormProps) {
  const form: { current: FormHandle | null } = { current: null };
  show(<Form {...props} formRef={form} />);
  const submit = async () => {
    let result: unknown;
    await act(async () => {
      result = await form.current?.submit();
    });
    return result;
  };
  return { form, submit };
}

it('sends what holds, numbers as numbers', async () => {
  const { submit } = showForm({ definition: CONTACT });
  expect(await submit()).toEqual({ success: false });
  expect(screen.getByText('Given name: Please fill this in')).toBeTruthy();
  await type('Given name', 'Mira');
  await type('Guests', '3');
  expect(screen.queryByText(/Please fill this in/)).toBeNull();
  expect(await submit()).toEqual({ success: true, data: { givenName: 'Mira', email: '', guests: 3 } });
});

it('sends texts without the blanks around them, but codes and passwords to the letter', async () => {
  const names = ['cardName', 'cardNumber', 'note', 'password'];
  const definition = {
    schema: { properties: { ...Object.fromEntries(names.map((name) => [name, {}])), size: { enum: ['S ', 'M '] } } },
    view: { elements: names },
  };
  const cardNumber = { number: ' 123 456 ', barcode: 'A 1 ', barcodeType: 'CODE39' };
  const defaultValues = { cardName: ' City gym ', cardNumber, note: 'Ask\nBen\n', password: ' s e ', size: 'S ' };
  const { submit } = showForm({ definition, defaultValues });
  const data = {
    ...{ cardName: 'City gym', cardNumber: { ...cardNumber, number: '123 456' } },
    ...{ note: 'Ask\nBen', password: ' s e ', size: 'S ' },
  };
  expect(await submit()).toEqual({ success: true, data });
});

it('says what is wrong once a field is left, and takes it back while it is put right', async () => {
  showForm({ definition: CONTACT });
  await type('Email', 'mira@');
  expect(screen.queryByText(/full email address/)).toBeNull();
  await leave('Email');
  expect(screen.getByText(/full email address/)).toBeTruthy();
  await type('Email', 'mira@example.com');
  expect(screen.queryByText(/full email address/)).toBeNull();
});

it('ties what is wrong to its field', async () => {
  const { submit } = showForm({ definition: CONTACT, validationPlacement: 'inline' });
  expect(entry('Given name').props).toMatchObject({ 'aria-required': true, 'aria-invalid': false });
  await submit();
  const { 'aria-invalid': isInvalid, 'aria-describedby': id } = entry('Given name').props;
  expect(isInvalid).toBe(true);
  expect(
    within(screen.UNSAFE_getByProps({ id, accessibilityLiveRegion: 'polite' })).getByText('Please fill this in'),
  ).toBeTruthy();
  expect(entry('Email').props['aria-invalid']).toBe(false);
});

it('counts as changed only what says something else than before', async () => {
  const { form } = showForm({ definition: CONTACT, defaultValues: { guests: null } });
  await type('Email', 'm');
  expect(form.current?.formState.isDirty).toBe(true);
  await type('Email', '');
  await type('Guests', '');
  expect(form.current?.formState.isDirty).toBe(false);
});

const drawn: string[] = [];
function Counted(props: InputProps) {
  drawn.push(String(props.name));
  return <OrvikInput {...props} />;
}

it('draws only the field that somebody types into', async () => {
  drawn.length = 0;
  const names = Array.from({ length: 10 }, (_, index) => `field${index}`);
  const properties = Object.fromEntries(names.map((name) => [name, { type: 'string' }]));
  const elements = names.map((name) => ({ name, label: name, inputComponent: Counted }));
  const hidden = { effect: 'HIDE', condition: { type: 'LEAF', scope: 'field0', expectedValue: 'hide' } };
  showForm({
    definition: { schema: { properties }, view: { elements: [...elements, { name: 'last', rule: hidden }] } },
  });
  await type('field3', 'a');
  await leave('field3');
  drawn.length = 0;
  await type('field3', 'ab');
  expect([...new Set(drawn)]).toEqual(['field3']);
});

it('tells the screen whether anything was changed: a text typed and taken back is no change', async () => {
  const { form } = showForm({ definition: CONTACT, defaultValues: { email: 'a@b.cd' } });
  expect(form.current?.formState.isDirty).toBe(false);
  await type('Given name', 'M');
  expect(form.current?.formState.isDirty).toBe(true);
  await type('Given name', '');
  expect(form.current?.formState.isDirty).toBe(false);
});

it('keeps a warning among the values for as long as it holds', async () => {
  const warn = (value: unknown) => (value === 'Moira' ? 'Sure?' : null);
  const { submit, form } = showForm({ definition: CONTACT, softValidators: { givenName: warn } });
  await type('Given name', 'Moira');
  expect(await submit()).toMatchObject({ success: true, data: { __warnings: { givenName: { message: 'Sure?' } } } });
  expect(screen.getByText('Given name: Sure?')).toBeTruthy();
  await type('Given name', 'Mira');
  await submit();
  expect(form.current?.getValues('__warnings')).toBeUndefined();
});

const asked: string[] = [];
function Agreement({ name, answer }: { readonly name: string; readonly answer: boolean }) {
  const { agreementRegistry, form } = useFormScope() ?? {};
  useEffect(() => {
    const requestAgreement = async () => {
      asked.push(name);
      if (answer) form?.setValue(name, true);
      return answer;
    };
    agreementRegistry?.registerAgreement(name, { requestAgreement });
    return () => agreementRegistry?.unregisterAgreement(name);
  }, [agreementRegistry, form, name, answer]);
  return null;
}

describe('agreements', () => {
  beforeEach(() => asked.splice(0));

  const schema = {
    required: ['email'],
    properties: { email: { format: 'email' }, terms: { const: true }, privacy: { const: true } },
  };
  const showTerms = (terms: boolean, defaultValues: object) =>
    showForm({
      schema,
      defaultValues: { email: '', terms: null, privacy: null, ...defaultValues },
      children: [<Agreement key="1" name="terms" answer={terms} />, <Agreement key="2" name="privacy" answer />],
    });

  it('are asked for only when the rest holds', async () => {
    expect(await showTerms(true, {}).submit()).toEqual({ success: false });
    expect(asked).toEqual([]);
  });

  it('are asked for in turn, up to the first refusal', async () => {
    const { submit } = showTerms(false, { email: 'a@b.cd' });
    expect(await submit()).toEqual({ success: false, cancelledAgreement: true });
    expect(asked).toEqual(['terms']);
  });

  it('let the form go once all are given', async () => {
    const { submit } = showTerms(true, { email: 'a@b.cd' });
    expect(await submit()).toEqual({ success: true, data: { email: 'a@b.cd', terms: true, privacy: true } });
  });
});

it('registers once for two quick taps, and again when the first is done', async () => {
  let finish: () => void = () => undefined;
  const onSubmit = jest.fn(
    () =>
      new Promise<void>((resolve) => {
        finish = resolve;
      }),
  );
  show(
    <Form>
      <FormButtons onSubmit={onSubmit} />
    </Form>,
  );
  await press('Submit');
  await press('Submit');
  expect(onSubmit).toHaveBeenCalledTimes(1);
  await act(async () => finish());
  await press('Submit');
  expect(onSubmit).toHaveBeenCalledTimes(2);
});

it('goes back to where it began on Cancel', async () => {
  const onCancel = jest.fn();
  show(
    <Form defaultValues={{ city: 'Singapore' }}>
      <OrvikField name="city" label="City" />
      <FormButtons onCancel={onCancel} />
    </Form>,
  );
  await type('City', 'Tokyo');
  await press('Cancel');
  expect(entry('City').props.value).toBe('Singapore');
  expect(onCancel).toHaveBeenCalled();
});

it('draws its fields also where the definition leaves their settings open', () => {
  const types = ['radioList', 'quantityList', 'dynamicList', 'slider', 'checkbox', 'date', 'select', 'tel'] as const;
  const elements = types.map((name) => ({
    ...{ name, type: name, label: name },
    inputConfigs: { [INPUT_TYPE_CONFIG_MAP[name] ?? '']: null },
  }));
  showForm({ definition: { view: { elements } } });
  expect(screen.queryByText('Form Error')).toBeNull();
  expect(screen.getByText('quantityList')).toBeTruthy();
});

it('shows and enables fields by the values of the form', async () => {
  const filled = { type: 'SCHEMA', scope: 'givenName', schema: { type: 'string', minLength: 1 } };
  const elements = [
    'givenName',
    { name: 'email', rule: { effect: 'SHOW', condition: filled } },
    { name: 'note', rule: { effect: 'ENABLE', condition: filled } },
  ];
  const { form } = showForm({ definition: { view: { elements } }, defaultValues: { email: 'kept' } });
  expect(screen.queryByLabelText('Email')).toBeNull();
  expect(entry('Note').props.editable).toBe(false);
  await type('Given name', 'M');
  expect(entry('Email').props.value).toBe('kept');
  expect(entry('Note').props.editable).toBe(true);
  expect(form.current?.getValues('email')).toBe('kept');
});

/** Stands among the fields; once all are placed it tells what it can learn of them. */
function Asking({ tell }: { readonly tell: (...known: unknown[]) => void }) {
  const section = useSectionContext();
  const { fieldMetadata } = useFormSettings();
  const rules = useUIRules();
  useEffect(() => {
    const all = fieldMetadata?.getAll();
    tell(section?.getRegisteredFields(), [...(all?.keys() ?? [])], rules?.rulesState.visibility);
  });
  return null;
}

it('knows the fields that stand in it, also one that a rule hides', () => {
  const tell = jest.fn();
  const rule = { effect: 'HIDE', condition: { type: 'LEAF', scope: 'email' } } as const;
  show(
    <Form uiSchema={[{ scope: 'note', rule }]}>
      <OrvikField name="email" />
      <FormSection>
        <OrvikField name="note" />
        <Asking tell={tell} />
      </FormSection>
    </Form>,
  );
  expect(tell).toHaveBeenLastCalledWith(['note'], ['email', 'note'], { note: false });
});

describe('a list', () => {
  const list = (arrayConfig: object, elements: unknown[]): FormDefinition => ({
    view: {
      elements: [
        {
          renderType: 'array',
          name: 'phones',
          arrayConfig: { addButtonLabel: 'More', ...arrayConfig },
          elements: elements as [],
        },
      ],
    },
  });
  const NUMBER = { name: 'number', label: 'Number', required: true };
  const numbers = () => screen.queryAllByLabelText('Number').map((input) => input.props.value);
  const removals = () => screen.getAllByLabelText('Remove', { includeHiddenElements: true });

  it('keeps each row with its own values when one before it goes', async () => {
    const phones = [{ type: 'home', number: '1' }, { number: '2' }, { type: 'work', number: '3' }];
    const { form } = showForm({
      definition: list({}, [NUMBER, { name: 'type', label: 'Type' }]),
      defaultValues: { phones },
    });
    const [first] = removals();
    await act(async () => first && fireEvent.press(first));
    expect(numbers()).toEqual(['2', '3']);
    expect(screen.getAllByLabelText('Type').map((input) => input.props.value)).toEqual(['', 'work']);
    expect(form.current?.getValues('phones')).toEqual([
      { number: '2', type: null },
      { type: 'work', number: '3' },
    ]);
  });

  it('takes rows of plain texts, also several empty ones', async () => {
    const { form } = showForm({ definition: list({ maxItems: 3 }, ['phone']), defaultValues: { phones: ['12'] } });
    await press('More');
    await press('More');
    expect(form.current?.getValues('phones')).toEqual(['12', '', '']);
    expect(screen.queryByRole('button', { name: 'More' })).toBeNull();
  });

  it('keeps the rows that must stay', async () => {
    const phones = [{ type: 'main', number: '1' }, { number: '2' }];
    showForm({
      definition: list({ canDelete: { key: 'type', notIn: ['main'] }, minItems: 1 }, [NUMBER]),
      defaultValues: { phones },
    });
    expect(removals().map((button) => button.props.accessibilityState.disabled)).toEqual([true, false]);
  });

  it('leaves it to the screen what a new row is', async () => {
    const phones = jest.fn((append: (item: unknown) => void) => append({ number: '7' }));
    showForm({ definition: list({}, [NUMBER]), arrayHandlers: { phones } });
    await press('More');
    await waitFor(() => expect(numbers()).toEqual(['7']));
  });

  it('shows itself without buttons where nothing is edited', () => {
    showForm({ definition: { ...list({}, [NUMBER]), mode: 'view' }, defaultValues: { phones: [{ number: '5' }] } });
    expect(screen.getByText('5')).toBeTruthy();
    expect(screen.queryAllByRole('button')).toEqual([]);
  });
});

it('lists messages under the section that holds their fields, the same one once', async () => {
  const { submit } = showForm({
    validationPlacement: 'section',
    schema: { required: ['a', 'b', 'c'], properties: {} },
    children: [
      <FormSection key="1">
        <OrvikField name="a" label="A" />
        <OrvikField name="b" label="B" />
      </FormSection>,
      <OrvikField key="2" name="c" label="C" />,
    ],
  });
  await submit();
  expect(screen.getByText('A, B: Please fill this in')).toBeTruthy();
  expect(screen.getByText('Please fill this in')).toBeTruthy();
});

it('says what holds it up also where the whole section is hidden', async () => {
  const rule = { effect: 'HIDE', condition: { type: 'LEAF', scope: 'b' } };
  const elements = [{ renderType: 'section', elements: [{ name: 'a', label: 'A', rule }] }];
  const { submit } = showForm({ definition: { schema: { required: ['a'], properties: {} }, view: { elements } } });
  await submit();
  expect(screen.getByText('A: Please fill this in')).toBeTruthy();
});

const fault = { isThere: true };
function Fragile() {
  if (fault.isThere) throw new Error('broken');
  return <OrvikField name="a" label="A" />;
}

it('offers another try when it cannot be drawn', async () => {
  jest.spyOn(console, 'error').mockImplementation(() => undefined);
  show(
    <Form>
      <Fragile />
    </Form>,
  );
  fault.isThere = false;
  await press('Try Again');
  expect(entry('A')).toBeTruthy();
  jest.restoreAllMocks();
});
