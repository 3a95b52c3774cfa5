import type { PlainObject } from '@/core/util/objects';
import type { WidgetContext } from '../types';
import { isActive } from './filters';
import { mergeCardWidgets, mergeWidgetTemplate } from './merge';
import { readDefinition } from './readDefinition';
import { validateAllTemplates, validateWidgetTemplate } from './templates';

it('lays over a program what its card says, and only that', () => {
  const [merged] = mergeCardWidgets(
    [{ key: 'bag', startTime: 1, visible: false, param: { name: 'default' } }],
    [{ key: 'bag', startTime: null, param: { guest: true } }, { key: 'other' }],
  );
  expect(merged).toEqual({ key: 'bag', startTime: 1, visible: false, param: { name: 'default', guest: true } });
});

it.each([
  { widget: { kind: 'shop', label: 'Shop' }, expected: { label: 'widgets.shop' }, why: 'a plain label is English' },
  { widget: { kind: 'offer', label: 'Deals' }, expected: { label: 'Deals' }, why: 'brands name their offers' },
  {
    widget: { kind: 'ticket', param: { kinds: [] } },
    expected: { param: { model: 'offer', kinds: ['ticket'] } },
    why: 'no kinds are none',
  },
  {
    widget: { kind: 'uri', roaming: { SG: { order: 2 } }, platform: { ios: { order: 3 } } },
    expected: { order: 2 },
    why: 'only here',
  },
])('merges $widget: $why', ({ widget, expected }) => {
  expect(mergeWidgetTemplate('', widget, { country: 'SG', platform: 'android' })).toMatchObject(expected);
});

it('says what a template lacks, and of the app’s own that they are whole', () => {
  expect(validateAllTemplates()).toEqual({ valid: true, errors: [] });
  expect(validateWidgetTemplate({ kind: 'bag', label: null, icon: {} }).errors).toEqual([
    'Template missing required field: key',
    'Template icon missing required field: style',
  ]);
});

const context = {
  card: { flow: null },
  cardMaster: { id: 'm' },
  acl: ['bag'],
  spot: { businessContext: { cardMasterIds: ['m'] } },
} as unknown as WidgetContext;
const atBar = { ...context, spot: { cardId: 'c' } } as unknown as WidgetContext;
const atRegister = { ...context, card: { flow: { steps: ['register'], at: 0 } } } as unknown as WidgetContext;
const widgetOf = (fields: PlainObject) => readDefinition({ kind: 'bag', key: 'bag', ...fields }, 'c');

it.each<[isShown: boolean, fields: PlainObject, where?: WidgetContext]>([
  [true, {}],
  [false, {}, atRegister],
  [true, { steps: ['register'] }, atRegister],
  [false, { regions: ['JP'] }],
  [false, { endTime: new Date(0) }],
  [true, { requires: { checkIn: true, acl: true } }],
  [false, { requires: { checkIn: false } }],
  [true, { requires: { checkIn: true } }, atBar],
  [false, { requires: { clockIn: true } }],
  [true, { qualifiers: { show: { 'context.acl.0': 'bag' } } }],
  [true, { qualifiers: { show: '{"cardMaster.id":"m"}' } }],
  [false, { qualifiers: { show: '{broken' } }],
  [false, { qualifiers: { show: { $where: 'true' } } }],
])('shows (%s) a widget with %j', (isShown, fields, where = context) => {
  const definition = widgetOf(fields);
  expect(definition && isActive(definition, where, 'SG')).toBe(isShown);
});
