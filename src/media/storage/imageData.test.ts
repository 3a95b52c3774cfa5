import { prepareImageDataForWrite } from './imageData';

it.each([
  ['a text', 'aGk=', 'aGk='],
  ['bytes', new TextEncoder().encode('hi'), 'aGk='],
  ['a buffer', Uint8Array.of(104, 105).buffer, 'aGk='],
  ['anything else', { a: 1 }, undefined],
])('writes %s as Base64', (_, data, written) => {
  expect(prepareImageDataForWrite(data)).toBe(written);
});
