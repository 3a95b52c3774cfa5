import { extractUriPlaceholders, renderObject, renderTemplate, renderText, substituteUri } from './templates';

const context = { card: { id: 'c 1', points: 0, tags: ['a'] }, person: null, home: 'https://a.example/x' };

it.each([
  ['Card {{card.id}} has {{ card.points }}', false, 'Card c 1 has 0'],
  ['{{card.tags}} {{person.name}} {{missing}}', false, '["a"] {{person.name}} {{missing}}'],
  ['{{home}}?card={{card.id}}', true, 'https://a.example/x?card=c%201'],
])('renders %s', (template, uriMode, expected) => {
  expect(renderTemplate(template, context, uriMode)).toBe(expected);
});

it('shows people no placeholder that nothing fills', () => {
  expect(renderText('Card {{card.id}}{{spot.name}}', context)).toBe('Card c 1');
});

it('renders the texts inside data and leaves everything else alone', () => {
  const onResult = () => undefined;
  const data = {
    title: '{{card.id}}',
    imageUrl: '/i/{{card.id}}',
    raw: '{{card.id}}',
    list: ['{{card.points}}'],
    onResult,
  };
  expect(renderObject(data, context, { ignoreKeys: ['raw'] })).toEqual({
    title: 'c 1',
    imageUrl: '/i/c%201',
    raw: '{{card.id}}',
    list: ['0'],
    onResult,
  });
});

it('sends no JSON in a query', () => {
  const qs = { id: '{{card.id}}', tags: '{{card.tags}}' };
  expect(renderObject({ qs }, context)).toEqual({ qs: { id: 'c 1', tags: '{{card.tags}}' } });
});

it.each([
  ['https://chat.example/send?text=Hi from {{name}}', 'https://chat.example/send?text=Hi from A%26B'],
  ['chat://{{name}}', 'chat://A%26B'],
  ['mailto:a@b.example?subject={{name}}', 'mailto:a@b.example?subject=A%26B'],
  ['https://shop.example is how {{name}} sells', 'https://shop.example is how A&B sells'],
  ['Tel: {{name}}', 'Tel: A&B'],
])('escapes in an address, whatever its name, and in no sentence: %s', (web, expected) => {
  expect(renderObject({ web }, { name: 'A&B' })).toEqual({ web: expected });
});

it('fills the named parts of an address and keeps the query marker', () => {
  const uri = '/cards/{id}/orders/{orderId}?{qs}';
  expect(extractUriPlaceholders(uri)).toEqual(['id', 'orderId']);
  expect(substituteUri(uri, { id: 7 })).toBe('/cards/7/orders/{orderId}?{qs}');
});

it.each([
  ['a placeholder that never ends', `{{${' '.repeat(200_000)}`],
  ['placeholders in an address that is none', `https://${'{{card.id}}'.repeat(5000)} `],
  ['braces alone', '{'.repeat(200_000)],
])('reads %s in no time', (_, text) => {
  const startedAt = performance.now();
  renderObject({ text }, context);
  renderText(text, context);
  extractUriPlaceholders(text);
  substituteUri(text, {});
  expect(performance.now() - startedAt).toBeLessThan(1000);
});
