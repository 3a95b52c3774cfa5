/**
 * How failures of providers become errors of the app, and what a provider's configuration must hold.
 * Not the process-wide error handler: this one only finds the code for a message.
 */
import { AppError, Source } from '@/core/errors/appError';
import { NETWORK, PROVIDER, UNKNOWN } from '@/core/errors/codes';
import { ProviderCategory } from '@/core/providers/vocabulary';
import { isError, isObject, type PlainObject } from '@/core/util/objects';

export interface ProviderErrorContext {
  providerName: string;
  category: ProviderCategory;
  operation: string;
  additionalInfo?: PlainObject;
}

export class BusinessValidationError extends AppError {
  constructor(message: string, errors: readonly string[]) {
    super({ code: NETWORK.REQUEST_VALIDATION_ERROR, message, details: { errors } });
    this.name = 'BusinessValidationError';
  }
}

export class ConfigurationError extends AppError {
  constructor(message: string) {
    super({ code: PROVIDER.PROVIDER_INVALID_CONFIG, message });
    this.name = 'ConfigurationError';
  }
}

const { REMOTE, NATIVE } = ProviderCategory;

/** The first row with a word of the message decides; a row without a category holds for both. */
const CODES_BY_WORD: ReadonlyArray<readonly [code: string, words: readonly string[], category?: ProviderCategory]> = [
  [PROVIDER.PROVIDER_NETWORK_ERROR, ['network', 'connection'], REMOTE],
  [PROVIDER.PROVIDER_TIMEOUT, ['timeout'], REMOTE],
  [PROVIDER.PROVIDER_RATE_LIMITED, ['rate limit', 'too many requests'], REMOTE],
  [PROVIDER.PROVIDER_INVALID_CREDENTIALS, ['unauthorized', 'authentication'], REMOTE],
  [NETWORK.REQUEST_INVALID, ['invalid response', 'parse'], REMOTE],
  [PROVIDER.PROVIDER_FEATURE_NOT_SUPPORTED, ['not supported', 'unavailable'], NATIVE],
  [PROVIDER.PROVIDER_INVALID_CREDENTIALS, ['permission', 'denied'], NATIVE],
  [PROVIDER.PROVIDER_UNAVAILABLE, ['initialization', 'setup'], NATIVE],
  [PROVIDER.PROVIDER_INVALID_CONFIG, ['config', 'invalid']],
];

export class ErrorHandler {
  handleProviderError(failure: unknown, context: ProviderErrorContext): never {
    const cause = this.normalizeError(failure);
    const { providerName: provider, category, operation, additionalInfo } = context;
    throw new AppError({
      code: this.categorizeError(cause, category),
      message: cause.message,
      source: Source.SDK,
      details: { provider, category, operation, ...additionalInfo },
      cause,
    });
  }

  createBusinessValidationError(errors: readonly string[]): BusinessValidationError {
    return new BusinessValidationError(`Validation failed: ${errors.join(', ')}`, errors);
  }

  normalizeError(failure: unknown): Error {
    if (isError(failure)) return failure;
    if (typeof failure === 'string') return new Error(failure);
    const hasMessage = typeof failure === 'object' && failure !== null && 'message' in failure;
    return new Error(hasMessage ? String(failure.message) : 'Unknown error occurred');
  }

  categorizeError({ message }: Error, category: ProviderCategory): string {
    const text = message.toLowerCase();
    const match = CODES_BY_WORD.find(
      ([, words, ofCategory = category]) => ofCategory === category && words.some((word) => text.includes(word)),
    );
    return match?.[0] ?? UNKNOWN.UNKNOWN_GENERIC;
  }
}

export interface RemoteProviderConfig {
  /** Milliseconds. */
  timeout: number;
  /** Tries after the first. */
  maxRetries: number;
  apiKey?: string;
  baseUrl?: string;
  rateLimitPerSecond?: number;
  environment?: 'development' | 'production';
}

export interface NativeProviderConfig {
  environment: 'development' | 'production';
  enabledFeatures: readonly string[];
  platformSpecific: { ios?: PlainObject; android?: PlainObject };
}

type Test = (value: unknown) => boolean;
type Rule = readonly [field: string, isValid: Test, problem: string];

const isPositive: Test = (value) => typeof value === 'number' && value > 0;
const isCount: Test = (value) => typeof value === 'number' && value >= 0;
const isText: Test = (value) => typeof value === 'string';
const isEnvironment: Test = (value) => value === 'development' || value === 'production';
/** A null counts as a value. */
const ifSet =
  (test: Test): Test =>
  (value) =>
    value === undefined || test(value);

const ENVIRONMENT_PROBLEM = 'environment must be development or production';

const REMOTE_RULES: readonly Rule[] = [
  ['timeout', isPositive, 'timeout must be a positive number'],
  ['maxRetries', isCount, 'maxRetries must be a non-negative number'],
  ['apiKey', ifSet(isText), 'apiKey must be a string'],
  ['baseUrl', ifSet(isText), 'baseUrl must be a string'],
  ['rateLimitPerSecond', ifSet(isPositive), 'rateLimitPerSecond must be a positive number'],
  ['environment', ifSet(isEnvironment), ENVIRONMENT_PROBLEM],
];

const NATIVE_RULES: readonly Rule[] = [
  ['environment', isEnvironment, ENVIRONMENT_PROBLEM],
  ['enabledFeatures', Array.isArray, 'enabledFeatures must be an array'],
  ['platformSpecific', isObject, 'platformSpecific configuration is required'],
];

const textRules = (platform: string, fields: readonly string[]): Rule[] =>
  fields.map((field) => [field, ifSet(isText), `${platform} ${field} must be a string`]);

const IOS_RULES: readonly Rule[] = [
  ...textRules('iOS', ['bundleId', 'teamId', 'merchantId']),
  ['supportedNetworks', ifSet(Array.isArray), 'iOS supportedNetworks must be an array'],
];

const ANDROID_RULES = textRules('Android', ['packageName', 'senderId', 'projectId', 'apiKey']);

const problemsOf = (config: object, rules: readonly Rule[]): string[] =>
  rules.flatMap(([field, isValid, problem]) => (isValid(Reflect.get(config, field)) ? [] : [problem]));

function requireNone(problems: readonly string[], kind: string): void {
  if (problems.length > 0) throw new ConfigurationError(`Invalid ${kind} config: ${problems.join(', ')}`);
}

/** Names every problem at once. Configurations come from settings, which the server can change. */
export class ConfigValidator {
  validateRemoteConfig<Config extends object>(config: Config): Config & RemoteProviderConfig {
    requireNone(problemsOf(config, REMOTE_RULES), 'Remote');
    return config as Config & RemoteProviderConfig;
  }

  validateNativeConfig<Config extends object>(config: Config): Config & NativeProviderConfig {
    const problems = problemsOf(config, NATIVE_RULES);
    const platforms: unknown = Reflect.get(config, 'platformSpecific');
    if (isObject(platforms)) {
      this.validateIosConfig(platforms.ios, problems);
      this.validateAndroidConfig(platforms.android, problems);
    }
    requireNone(problems, 'Native');
    return config as Config & NativeProviderConfig;
  }

  validateIosConfig(ios: unknown, problems: string[]): void {
    if (isObject(ios)) problems.push(...problemsOf(ios, IOS_RULES));
  }

  validateAndroidConfig(android: unknown, problems: string[]): void {
    if (isObject(android)) problems.push(...problemsOf(android, ANDROID_RULES));
  }
}
