import { blockedByRequest } from './refusals';
import type { SystemPermissionStatus } from './types';

it('takes a permission for blocked once a request has said so', async () => {
  let answer: SystemPermissionStatus = 'blocked';
  const camera = blockedByRequest({ check: async () => answer, request: async () => answer });
  expect(await camera.check()).toBe('denied');
  expect([await camera.request(), await camera.check()]).toEqual(['blocked', 'blocked']);
  answer = 'granted';
  expect([await camera.request(), await camera.check()]).toEqual(['granted', 'granted']);
  answer = 'blocked';
  expect(await camera.check()).toBe('denied');
});
