/*
 * Checks the way from a product's data to a person's answer, first through the rules alone and
 * then through drawn screens. The rule tests turn an item into fields and initial values, or put
 * choices back into the item, and compare plain objects. The screen tests call draw, begin a
 * question with startShowing, press buttons by their accessible names and then await the answer.
 * They rely on the translations and the reduced motion set up once before all tests, and on press,
 * which resets the shared tap throttle each time.
 */
import { act, fireEvent, renderHook, screen, waitFor } from '@testing-library/react-native';
import { AccessibilityInfo, Text } from 'react-native';
import { globalI18nManager } from '@/core/i18n/manager';
import type { PlainObject } from '@/core/util/objects';
import { instancesOf } from '@/forms/inputs/dynamicList/instances';
import { followReducedMotion } from '@/shared/ui/motion/reducedMotion';
import { resetGlobalThrottle } from '@/shared/ui/primitives/tapGuard';
import { draw, startShowing } from '@/shared/ui/testing/draw';
import type { ChoiceGroup } from '../bagRecord';
import { canDecreaseQuantity, canIncreaseQuantity, getQuantityConstraints, nextQuantity } from '../policy/quantities';
import { configureProduct } from './configureProduct';
import { applyChoices, groupChoices } from './rules/choices';
import { convertItemConfigToFields } from './rules/fields';
import { convertItemConfigToInitialValues } from './rules/initialValues';
import { buildItemConfigWithMainBundle, configOf } from './rules/itemConfig';
import { prepareProductForm } from './rules/stockFocus';
import { StepperContent, StepperFooter, StepperHeader, StepperProvider } from './Stepper';
import { showProductConfig } from './showProductConfig';
import { usePieces } from './usePieces';

/**
 * Does nothing at first, so that afterAll has something to call even if the setup fails before its
 * last line.
 */
let release = (): void => undefined;
beforeAll(async () => {
  await globalI18nManager.init();
  // What grows into its place takes no touches before.
  jest.spyOn(AccessibilityInfo, 'isReduceMotionEnabled').mockResolvedValue(true);
  release = followReducedMotion();
});
afterAll(() => release());

/**
 * The order of spreading decides: each value can override the quantity of 1 and the missing
 * selection, whereas values passed in more would be overwritten by the list.
 */
const bundle = (title: string, values: readonly PlainObject[], more: PlainObject = {}): ChoiceGroup => ({
  title,
  ...more,
  values: values.map((value) => ({ quantity: 1, selected: false, ...value })),
});
const fieldOf = (group: ChoiceGroup) =>
  convertItemConfigToFields({ options: [], bundles: [group] }, { currencyCode: 'SGD' })[0];

const SIZE = { key: 'size', title: 'Size', type: 'radioList', required: true };
/**
 * One group for each case the round trip has to survive: a required single choice, several chosen
 * at once, free text, numeric ids, nothing chosen, and a bundle whose tea has a quantity of 2 and
 * choices nested inside it.
 */
const menu = {
  sku: 'menu',
  title: 'Lunch menu',
  unitPrice: 12,
  options: [
    { key: 'cooked', title: 'Cooked', required: true, values: [{ id: 'rare', selected: true }, { id: 'done' }] },
    {
      key: 'top',
      title: 'Toppings',
      type: 'carousel',
      values: ['egg', 'leek', 'corn'].map((id) => ({ id, price: 1, selected: id !== 'corn' })),
    },
    { key: 'note', title: 'Note', type: 'input', value: 'no salt' },
    { key: 'heat', title: 'Heat', type: 'slider', values: [{ id: 1 }, { id: 2, selected: true }] },
    { key: 'sauce', title: 'Sauce', values: [{ id: 'soy', price: 0.5 }] },
  ],
  bundles: [
    {
      key: 'drink',
      title: 'Drink',
      min: 1,
      max: 2,
      values: [
        {
          sku: 'tea',
          title: 'Tea',
          kind: 'drink',
          selected: true,
          quantity: 2,
          options: [{ ...SIZE, values: [{ id: 'L', price: 1, selected: true }, { id: 'S' }] }],
          bundles: [{ key: 'with', title: 'With', values: [{ sku: 'ice', selected: true }] }],
        },
        { sku: 'cola', title: 'Cola', available: false },
      ],
    },
  ],
};

it('changes nothing about a product whose choices are confirmed as they were', () => {
  const choices = convertItemConfigToInitialValues(buildItemConfigWithMainBundle(menu));
  const { options, bundles } = applyChoices(menu, choices);
  expect(options).toMatchObject(menu.options.map(({ key, title }) => ({ key, title })));
  // The text option has no values, so it yields an empty list here and its text is checked
  // separately.
  const chosenIn = (group: unknown) =>
    ((group as ChoiceGroup).values ?? []).filter(({ selected }) => selected).map(({ id }) => id);
  expect(options.map(chosenIn)).toEqual([['rare'], ['egg', 'leek'], [], [2], []]);
  expect(options[2]).toMatchObject({ type: 'input', value: 'no salt' });
  // The tea that went in once with a quantity of 2 comes back as two entries of quantity 1, each
  // with its own size and ice. That is why the tea is expected twice before the cola.
  const tea = {
    sku: 'tea',
    kind: 'drink',
    selected: true,
    quantity: 1,
    options: [{ key: 'size', values: [{ id: 'L', selected: true }, { id: 'S' }] }],
    bundles: [{ key: 'with', values: [{ sku: 'ice', selected: true }] }],
  };
  expect(bundles).toMatchObject([
    { key: 'drink', min: 1, max: 2, values: [tea, tea, { sku: 'cola', selected: false, available: false }] },
  ]);
  // And once more, now that the tea stands there twice.
  expect(convertItemConfigToInitialValues(buildItemConfigWithMainBundle({ ...menu, options, bundles }))).toEqual(
    choices,
  );
});

it('leaves each of two pieces its own choices when they are looked at again', () => {
  const extras = (isIced: boolean) => [
    { key: 'extra', type: 'checkboxList', values: [{ id: 'ice', selected: isIced }] },
  ];
  // Both pieces share one sku and differ in the ice alone, so matching them by sku would mix up
  // their choices.
  const teas = [true, false].map((isIced) => ({ sku: 'tea', selected: true, quantity: 1, options: extras(isIced) }));
  const bundles = [{ key: 'drink', max: 2, values: teas }];
  const choices = convertItemConfigToInitialValues(configOf({ bundles }));
  expect(applyChoices({ bundles }, choices).bundles).toMatchObject(bundles);
  const [, plain] = instancesOf(choices.drink);
  // As the piece's own form opens.
  const form = prepareProductForm({ itemConfig: configOf(teas[0]), initialValues: plain?.config });
  // The item passed in is the iced tea, but the choices are those of the plain one. The ice
  // selected in the item must not creep back in where the piece's own choices leave it out.
  expect(form.initialValues).toEqual({});
});

it('puts equal pieces together', () => {
  const item = { options: [{ key: 'milk', values: [{ id: 'oat' }, { id: 'cow' }] }] };
  const pieces = [{ milk: 'oat' }, { milk: 'cow' }, { milk: 'oat' }];
  // The two oat pieces become one entry of quantity 2, and the cow piece follows with 1.
  expect(groupChoices(item, pieces).map(({ quantity }) => quantity)).toEqual([2, 1]);
});

const stocked = (...inventories: Array<number | undefined>) =>
  inventories.map((inventory, at) => ({ sku: `s${at}`, inventory }));
// Row by row: two kinds can't fill a minimum of 3 without repeating, but 2 + 5 in stock can, so
// repeats are allowed up to 2 of each. With 1 + 1 in stock even repeating falls short. Three kinds
// cover 2 different ones, so no caps are needed. In the last row a stock of 2 gives a cap and a
// tag, 0 gives the sold-out tag without a cap, and an unknown stock gives neither.
it.each([
  [
    'lets things repeat where too few kinds are left',
    bundle('A', stocked(2, 5), { min: 3, unique: true }),
    { labelTip: ['i18n:form.selectMin?count=3', 'i18n:form.perOptionMax?count=2'], caps: [2, 2] },
  ],
  [
    'says that there is too little',
    bundle('A', stocked(1, 1), { min: 3, unique: true }),
    { labelTip: 'i18n:bag.insufficientStock', caps: [1, 1] },
  ],
  [
    'takes each once',
    bundle('A', stocked(1, 1, 9), { min: 2, max: 2, unique: true }),
    {
      labelTip: ['i18n:form.selectExactly?count=2', 'i18n:form.perOptionMax?count=1'],
      caps: [undefined, undefined, undefined],
    },
  ],
  [
    'marks what is low and what is gone',
    bundle('A', stocked(2, 0, undefined), { max: 5 }),
    {
      labelTip: 'i18n:form.selectMax?count=5',
      caps: [2, undefined, undefined],
      tags: ['i18n:bag.itemLeft?count=2', 'i18n:bag.soldout', undefined],
    },
  ],
])('%s', (_, group, { labelTip, caps, tags }: { labelTip: unknown; caps: unknown; tags?: unknown }) => {
  const field = fieldOf(group);
  const options = field?.inputConfigs?.dynamicListConfig?.options ?? [];
  expect(field?.labelTip).toEqual(labelTip);
  expect(options.map(({ maxQuantity }) => maxQuantity)).toEqual(caps);
  if (tags) expect(options.map(({ tag }) => tag)).toEqual(tags);
});

it('says what a choice costs, and what it saves', () => {
  const options = fieldOf(
    bundle('A', [
      { sku: 'a', price: 1 },
      { sku: 'b', price: -1 },
      { sku: 'c', price: 0 },
    ]),
  )?.inputConfigs?.dynamicListConfig?.options;
  expect(options?.map(({ tip }) => tip)).toEqual(['+S$1.00', '-S$1.00', undefined]);
});

// Three teas are wanted and one is left. The form therefore opens at index 1, where the drinks
// are, with that choice emptied, while the three former pieces are kept as recovery instances. The
// key is 'Drink' because the bundle has a title and no key of its own.
it('has people choose anew what there is too little of', () => {
  const itemConfig = {
    options: [],
    bundles: [
      bundle('Side', [{ sku: 'fries' }]),
      bundle(
        'Drink',
        [{ sku: 'tea', inventory: 1, selected: true, quantity: 3, options: [{ ...SIZE, values: [{ id: 'L' }] }] }],
        { max: 3 },
      ),
    ],
  };
  const { fields, initialValues, initialStep } = prepareProductForm({ itemConfig, stockFocusIds: ['tea'] });
  expect(initialStep).toBe(1);
  expect(initialValues).toEqual({ Drink: [] });
  expect(fields[1]?.inputConfigs?.dynamicListConfig?.recoveryInstances).toHaveLength(3);
  // The result passed in says valid, so it must be the field's own rule that turns an empty choice
  // down.
  expect(fields[1]?.validate?.([], { isValid: true, message: '', severity: 'error' })).toMatchObject({
    isValid: false,
  });
});

// A maximum of 20 in steps of 6 comes down to 18, the last multiple within it. A stock of 2 wins
// over a maximum of 3. Without any policy the range is 1 to 99.
it.each([
  [
    'by the bag',
    { limit: { variants: { v: { min: 6, max: 20, increment: 6 } } } },
    {},
    { min: 6, max: 18, increment: 6 },
  ],
  [
    'by the stock',
    { limit: { variants: { v: { max: 3 } } } },
    { status: { inventory: 2 } },
    { min: 1, max: 2, increment: 1 },
  ],
  ['by nobody', undefined, {}, { min: 1, max: 99, increment: 1 }],
])('limits a quantity %s', (_, policy, item, limits) => {
  expect(getQuantityConstraints({ variantId: 'v', ...item }, policy)).toEqual(limits);
});

it('knows whether the rules let a quantity grow or shrink', () => {
  const policy = { limit: { variants: { v: { min: 2, max: 3 } } } };
  const ways = (quantity: number, variantId: string) =>
    [canDecreaseQuantity, canIncreaseQuantity].map((can) => can(quantity, policy, variantId));
  // Each pair reads: can shrink, can grow. The variant without a rule can still not go below 1,
  // and at 50 it moves both ways.
  expect([ways(2, 'v'), ways(3, 'v'), ways(1, 'other'), ways(50, 'other')]).toEqual([
    [false, true],
    [true, false],
    [false, true],
    [true, true],
  ]);
});

it('lands on a quantity that the bag takes, from whatever there is', () => {
  const [few, sixes] = [
    { min: 1, max: 2, increment: 1 },
    { min: 6, max: 18, increment: 6 },
  ];
  // 5 lies above the maximum of 2, so one step down lands on 2 and not on 4. From 7, between two
  // multiples of 6, a step goes up to 12 or down to 6. At 18 there is no further step up.
  expect([
    nextQuantity(5, -1, few),
    nextQuantity(7, 1, sixes),
    nextQuantity(7, -1, sixes),
    nextQuantity(18, 1, sixes),
  ]).toEqual([2, 12, 6, 18]);
});

const coffee = (more: PlainObject = {}) => ({
  title: 'Flat white',
  unitPrice: 5,
  options: [
    {
      title: 'Size',
      required: true,
      values: [
        { name: 'regular', selected: true },
        { name: 'large', price: 1.2 },
      ],
    },
  ],
  ...more,
});
const press = (name: string | RegExp) =>
  act(async () => {
    // Presses follow each other at once in a test, so without the reset the throttle could swallow
    // the second one.
    resetGlobalThrottle();
    fireEvent.press(screen.getByRole('button', { name }));
  });

it('answers how the person wants one thing, with its price on the button', async () => {
  draw();
  const { answer } = await startShowing(() =>
    configureProduct(coffee({ status: { inventory: 1 } }), { bag: { currency: { code: 'SGD' } } }),
  );
  await waitFor(() => screen.getByRole('button', { name: 'Add · S$5.00' }));
  await press(/Size/);
  await act(async () => void fireEvent.press(screen.getByText('large')));
  // The new name on the button is itself a check: 5.00 plus 1.20 for the large size. Had the price
  // not followed the choice, no button would be found.
  await press('Add · S$6.20');
  expect(await answer).toMatchObject([
    { quantity: 1, options: [{ values: [{ selected: false }, { name: 'large', selected: true }] }] },
  ]);
});

it('takes many bundles as one choice for all pieces, and leads to what is missing', async () => {
  draw();
  const bundles = ['A', 'B', 'C', 'D'].map((title) =>
    bundle(title, [{ title: `${title}1` }], title === 'C' ? { min: 1 } : {}),
  );
  const { answer } = await startShowing(() =>
    configureProduct({ title: 'Menu', unitPrice: 9, quantity: 2, bundles }, { bag: { currency: { code: 'SGD' } } }),
  );
  // This press gives no answer yet, because C has a minimum of 1 and nothing is chosen there; it
  // leads to C instead. The price is 9 · 2 = 18 both times, as C1 costs nothing extra.
  await press('Add · S$18.00');
  await act(async () => void fireEvent.press(screen.getByText('C1')));
  await press('Add · S$18.00');
  expect(await answer).toMatchObject([{ quantity: 2 }]);
});

const CHOICES = ['A', 'B', 'C', 'D'].map((title) => bundle(title, [{ title: `${title}1` }]));
const itemConfig = buildItemConfigWithMainBundle({ title: 'Menu', bundles: CHOICES });

it('shows many bundles on one page where that is wanted', async () => {
  draw();
  const { answer } = await startShowing(() => showProductConfig({ itemConfig, layoutMode: 'vertical' }));
  await waitFor(() => expect(screen.getByRole('button', { name: 'Add' })).toBeEnabled());
  expect(screen.getAllByRole('button', { name: /^[ABCD]$/ })).toHaveLength(4);
  await press('Add');
  expect(await answer).toMatchObject({ success: true, instances: [{ formValues: {} }] });
});

it('answers that something can’t be shown, and closes', async () => {
  jest.spyOn(console, 'error').mockImplementation(() => undefined);
  draw();
  // A plain object stands where a list of fields is expected, so drawing it fails; the cast gets
  // it past the type check.
  const broken = { itemConfig, layoutMode: 'vertical', fields: {} as never } as const;
  const { answer } = await startShowing(() => showProductConfig(broken));
  expect(await answer).toMatchObject({ success: false, error: expect.any(Error) });
});

it('leads through any steps, and back', async () => {
  const steps = ['Bread', 'Spread'].map((title) => ({
    key: title,
    title,
    required: false,
    content: <Text>{title}!</Text>,
  }));
  await draw(
    <StepperProvider steps={steps}>
      <StepperHeader />
      <StepperContent />
      <StepperFooter onConfirm={jest.fn()} />
    </StepperProvider>,
  );
  await press('Continue');
  screen.getByText('Spread!');
  expect(screen.getByRole('button', { name: 'Continue' })).toBeDisabled();
  await press('Back');
  screen.getByText('Bread!');
});

it('changes one of many pieces, and leaves those as they were that nobody has seen', async () => {
  // 19 pieces of at most 20 leave room for exactly the one that is added further down.
  const { result } = renderHook(() => usePieces({ min: 1, max: 20, default: 19 }, { size: 'regular' }));
  const [first] = result.current.pieces;
  if (!first) throw new Error('Many pieces');
  act(() => {
    result.current.note(first, { size: 'regular' });
    result.current.noteValidity(first, true);
  });
  // One piece has reported and the other 18 have not, so pieces nobody has seen must not hold up
  // completeness. The next step shows that a single piece reported as invalid does.
  expect(result.current.isComplete).toBe(true);
  act(() => {
    result.current.note(first, {});
    result.current.noteValidity(first, false);
  });
  expect(result.current.isComplete).toBe(false);
  act(() => {
    result.current.note(first, { size: 'large' });
    result.current.noteValidity(first, true);
  });
  expect(result.current.isComplete).toBe(true);
  // Adding and removing stand in separate acts, so that the second call goes through the result of
  // the render that the first one caused. The changed piece has to outlast both, which the single
  // 'large' at the end confirms.
  act(() => result.current.add());
  act(() => void result.current.remove());
  const sizes = (await result.current.collect())?.map(({ size }) => size);
  expect(sizes?.filter((size) => size === 'large')).toHaveLength(1);
});
