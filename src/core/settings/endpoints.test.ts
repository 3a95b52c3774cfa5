import { ENDPOINTS, type EndpointDescriptor, type EndpointGroup } from './endpoints';

const descriptors = (group: EndpointGroup): EndpointDescriptor[] =>
  Object.values(group).flatMap((entry) =>
    typeof entry.uri === 'string' ? (entry as EndpointDescriptor) : descriptors(entry as EndpointGroup),
  );

it('gives every call an address that no other call answers to', () => {
  const calls = descriptors(ENDPOINTS).map(({ method, uri }) => ({
    address: `${method} ${uri.replace(/\{\w+\}/g, 'x1')}`,
    pattern: new RegExp(`^${method} ${uri.replace(/\{\w+\}/g, '[^/]+')}$`),
  }));
  const shared = calls.filter(({ address }) => calls.filter(({ pattern }) => pattern.test(address)).length > 1);
  expect(shared).toEqual([]);
});
