import * as Sentry from '@sentry/react-native';
import { crashService } from './index';

jest.mock('@sentry/react-native', () => ({ setContext: jest.fn() }));

it('adds to a section of facts, beside those that the library finds itself', () => {
  crashService.setMetadata('device', { deviceId: 'd' });
  crashService.setMetadata('device', { isTablet: true });
  expect(jest.mocked(Sentry.setContext).mock.lastCall).toEqual(['Orvik device', { deviceId: 'd', isTablet: true }]);
  expect(Sentry.setContext).not.toHaveBeenCalledWith('device', expect.anything());
});
