import type { DeviceFacts } from '@/platform/device/types';

function factsOf(device: Partial<DeviceFacts>): typeof import('./deviceFacts') {
  let facts: typeof import('./deviceFacts') | undefined;
  jest.isolateModules(() => {
    const { deviceControls } = require('@/platform/device') as typeof import('@/platform/device/index.web');
    deviceControls.setDevice(device);
    facts = require('./deviceFacts');
  });
  if (!facts) throw new Error('not loaded');
  return facts;
}

it.each([
  ['7.1.2.86', true],
  ['7.1.2.860', false],
  ['7.1.2', false],
])('takes version %s for a China build: %s', (appVersion, isCN) => {
  expect(factsOf({ appVersion }).app.isCN).toBe(isCN);
});

it.each([
  ['Xiaomi', true],
  ['samsung', false],
])('counts %s among the brands of China: %s', (brand, expected) => {
  expect(factsOf({ brand }).IS_CN_BRAND).toBe(expected);
});

it('asks for the memory once and stays without an answer when the system has none', async () => {
  const totalMemory = jest.fn(async () => 3.9 * 1024 ** 3);
  const facts = factsOf({ totalMemory });
  expect(facts.peekTotalMemoryMB()).toBeNull();
  expect(await Promise.all([facts.getTotalMemoryMB(), facts.getTotalMemoryMB()])).toEqual([3994, 3994]);
  expect(facts.peekTotalMemoryMB()).toBe(3994);
  expect(totalMemory).toHaveBeenCalledTimes(1);

  const silent = factsOf({ totalMemory: () => Promise.reject(new Error('unknown')) });
  expect(await silent.getTotalMemoryMB()).toBeNull();
});
