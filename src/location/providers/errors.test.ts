import { ConfigValidator, ErrorHandler } from './errors';

const handler = new ErrorHandler();
const validator = new ConfigValidator();

it.each([
  ['remote', 'Request timeout after 4000ms', 'provider_timeout'],
  ['remote', 'HTTP 429: Too Many Requests', 'provider_rate_limited'],
  ['remote', 'HTTP 401: Unauthorized', 'provider_invalid_credentials'],
  ['remote', 'Connection closed before the timeout', 'provider_network_error'],
  ['remote', 'Invalid response', 'request_invalid'],
  ['remote', 'Invalid API key', 'provider_invalid_config'],
  ['remote', 'HTTP 503: Service Unavailable', 'unknown_generic'],
  ['native', 'HTTP 503: Service Unavailable', 'provider_feature_not_supported'],
] as const)('finds the code for a %s provider that says "%s"', (category, message, code) => {
  const context = { providerName: 'google', category, operation: 'search', additionalInfo: { provider: 'maps' } };
  const cause = new Error(message);
  expect(() => handler.handleProviderError(cause, context)).toThrow(
    expect.objectContaining({
      code,
      message,
      cause,
      source: 'sdk',
      details: { ...context.additionalInfo, category, operation: 'search' },
    }),
  );
});

it('makes an error of anything thrown', () => {
  expect(handler.normalizeError('gone').message).toBe('gone');
  expect(handler.normalizeError({ message: 7 }).message).toBe('7');
  expect(handler.normalizeError(7).message).toBe('Unknown error occurred');
});

it('names every problem of a configuration at once', () => {
  expect(() => validator.validateRemoteConfig({ timeout: 0, maxRetries: -1, environment: 'staging' })).toThrow(
    'Invalid Remote config: timeout must be a positive number, maxRetries must be a non-negative number, environment must be development or production',
  );
  expect(validator.validateRemoteConfig({ timeout: 1, maxRetries: 0 })).toEqual({ timeout: 1, maxRetries: 0 });

  const native = { environment: 'production', enabledFeatures: [] };
  expect(() => validator.validateNativeConfig(native)).toThrow(
    'Invalid Native config: platformSpecific configuration is required',
  );
  const platformSpecific = { ios: { teamId: null }, android: { apiKey: 7 } };
  expect(() => validator.validateNativeConfig({ ...native, platformSpecific })).toThrow(
    'Invalid Native config: iOS teamId must be a string, Android apiKey must be a string',
  );
});
