import { deleteUnsent, keepUnsent, overtakeUnsent, readUnsent } from './unsent';

afterEach(deleteUnsent);

it.each([
  { newer: ['formData', 'formData.phone'], left: ['formData', 'formData.email', 'number'] },
  { newer: ['formData', 'formData.email'], left: ['number'] },
  { newer: ['formData'], left: ['number'] },
  { newer: ['number'], left: ['formData', 'formData.email'] },
])('sends no longer what was edited anew by $newer, and all of the rest', async ({ newer, left }) => {
  const card = { id: 'c', formData: { email: 'new' }, number: '1', _delta: ['formData', 'formData.email', 'number'] };
  await keepUnsent({ dirtyRecords: { Card: [card] }, personRelated: {} });
  await overtakeUnsent('Card', [{ id: 'c', _delta: newer }]);
  expect((await readUnsent())?.dirtyRecords.Card).toEqual([{ ...card, _delta: left }]);
});

it('joins what two replaced databases have left of one document', async () => {
  const keep = (data: object, ...members: string[]) => {
    const _delta = ['data', ...members.map((name) => `data.${name}`)];
    const page = { id: 'w', _data: JSON.stringify(data), _delta };
    return keepUnsent({ dirtyRecords: { WidgetData: [page] }, personRelated: {} });
  };
  await keep({ size: 'S', colour: 'red' }, 'size', 'colour');
  await keep({ size: 'M' }, 'size');
  const [page] = (await readUnsent())?.dirtyRecords.WidgetData ?? [];
  expect(page).toMatchObject({ _data: '{"size":"M","colour":"red"}', _delta: ['data', 'data.size', 'data.colour'] });
});
