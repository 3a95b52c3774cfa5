import { deviceControls } from '@/platform/device/index.web';
import {
  appIsBelowMaxVersion,
  appMeetsMinVersion,
  isBelowMaxVersion,
  isValidVersion,
  isVersionBelow,
  isVersionInRange,
  meetsMinVersion,
  parseVersion,
} from './compareVersions';

it.each([
  ['7.2.0', '7.2.0', 'same'],
  ['7.2', '7.2.0', 'same'],
  ['7.9.0', '7.10.0', 'below'],
  ['7.2.1', '7.2', 'above'],
  ['6.4.0.86', '6.4.0', 'same'],
  ['7.2.0-beta.1', '7.2.0', 'below'],
])('%s against %s: %s', (version, other, expected) => {
  expect(isVersionBelow(version, other)).toBe(expected === 'below');
  expect(meetsMinVersion(version, other)).toBe(expected !== 'below');
  expect(isBelowMaxVersion(version, other)).toBe(expected !== 'above');
});

it('ignores limits that are not given', () => {
  expect(isVersionInRange('7.2.0')).toBe(true);
  expect(isVersionInRange('7.2.0', null, '7.1.9')).toBe(false);
  expect(isVersionInRange('7.2.0', '7.3', null)).toBe(false);
});

it('locks nobody out for an unreadable minimum, and a China build at the maximum stays in', () => {
  deviceControls.setDevice({ appVersion: '6.4.0.86' });
  expect(appMeetsMinVersion('soon')).toBe(true);
  expect(appMeetsMinVersion('6.4.1')).toBe(false);
  expect(appIsBelowMaxVersion('6.4.0')).toBe(true);
  expect(() => appIsBelowMaxVersion('soon')).toThrow('Invalid version');
  expect([isValidVersion('6.4.0.86'), isValidVersion(''), isValidVersion('v7')]).toEqual([true, false, false]);
});

it('reads the parts of a version as far as they are numbers', () => {
  expect(parseVersion('7.2')).toEqual({ major: 7, minor: 2, patch: 0 });
  expect(parseVersion('v7.x.3-beta.9')).toEqual({ major: 0, minor: 0, patch: 3 });
});
