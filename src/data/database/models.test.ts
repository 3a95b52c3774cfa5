import { CardMasterModel } from '@/data/records/cards/cardMaster';
import { capitalizeModelName, getModelClass } from './models';

it.each([
  ['CARDMASTER', 'CardMaster'],
  ['widgetdata', 'WidgetData'],
  ['discoverMessage', 'DiscoverMessage'],
  ['constructor', 'Constructor'],
  ['', ''],
])('takes the model name "%s" for the record type "%s"', (name, schemaName) => {
  expect(capitalizeModelName(name)).toBe(schemaName);
});

it('knows the models of synchronised types by their exact names', () => {
  expect(getModelClass('CardMaster')).toBe(CardMasterModel);
  expect([getModelClass('card'), getModelClass('Installation'), getModelClass('constructor')]).toEqual([
    null,
    null,
    null,
  ]);
});
