/**
 * One description for whatever a picture or another piece of work reports when it fails: an error, a text, a
 * record of the phone's own. What it is about and how grave it is, is read from its words.
 */
import { EventSource, emitSystemEvent } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { translate } from '@/core/i18n/translate';
import { logger } from '@/core/log/logger';
import { getValue, isError, isObject } from '@/core/util/objects';

export const ErrorCategory = {
  VALIDATION: 'validation',
  NETWORK: 'network',
  DATABASE: 'database',
  AUTHENTICATION: 'authentication',
  AUTHORIZATION: 'authorization',
  BUSINESS_LOGIC: 'business_logic',
  SYSTEM: 'system',
  IMAGE_LOADING: 'image_loading',
  UNKNOWN: 'unknown',
} as const;
export type ErrorCategory = (typeof ErrorCategory)[keyof typeof ErrorCategory];

export const ErrorSeverity = { LOW: 'low', MEDIUM: 'medium', HIGH: 'high', CRITICAL: 'critical' } as const;
export type ErrorSeverity = (typeof ErrorSeverity)[keyof typeof ErrorSeverity];

export interface ErrorInfo {
  readonly message: string;
  readonly category: ErrorCategory;
  readonly severity: ErrorSeverity;
  readonly context?: Readonly<Record<string, unknown>>;
  readonly code?: string;
  readonly originalError?: Error;
  readonly timestamp: string;
  readonly stack?: string;
}

/** The first that fits wins. */
const CATEGORIES: ReadonlyArray<readonly [RegExp, ErrorCategory]> = [
  [/image|cancel/, ErrorCategory.IMAGE_LOADING],
  [/network|fetch|timeout/, ErrorCategory.NETWORK],
  [/database|query|sqlite/, ErrorCategory.DATABASE],
  [/auth|token|login/, ErrorCategory.AUTHENTICATION],
  [/validation|invalid|required/, ErrorCategory.VALIDATION],
];
const SEVERITIES: ReadonlyArray<readonly [RegExp, ErrorSeverity]> = [
  [/image|cancel/, ErrorSeverity.LOW],
  [/crash|fatal|critical|corruption/, ErrorSeverity.CRITICAL],
  [/failed|error|exception/, ErrorSeverity.HIGH],
];
const find = <Kind>(table: ReadonlyArray<readonly [RegExp, Kind]>, text: string): Kind | undefined =>
  table.find(([words]) => words.test(text))?.[1];

export function processError(error: unknown, context?: string): ErrorInfo {
  const timestamp = new Date().toISOString();
  const about = context === undefined ? undefined : { context };
  if (isError(error)) {
    const { message, name, stack } = error;
    const words = message.toLowerCase();
    return {
      message,
      category: find(CATEGORIES, `${words} ${name.toLowerCase()}`) ?? ErrorCategory.SYSTEM,
      severity: find(SEVERITIES, words) ?? ErrorSeverity.MEDIUM,
      context: about,
      originalError: error,
      timestamp,
      stack,
    };
  }
  const unknown = { category: ErrorCategory.UNKNOWN, severity: ErrorSeverity.MEDIUM, timestamp };
  if (typeof error === 'string') return { ...unknown, message: error, context: about };
  if (isObject(error) && 'message' in error) {
    return { ...unknown, message: String(error.message), context: { ...error, ...about } };
  }
  const reported = getValue(error, 'nativeEvent.error');
  if (reported) return processError(reported, context);
  return { ...unknown, message: 'An unknown error occurred', context: { error: String(error), ...about } };
}

/** What `onError` of a picture gets. Its name is its category. */
export interface ReportedError extends Error {
  readonly severity: ErrorSeverity;
  readonly errorCode?: string;
}

export const errorInfoToError = ({ message, category, severity, code }: ErrorInfo): ReportedError =>
  Object.assign(new Error(message), { name: category, severity, errorCode: code });

const LOG_LEVELS = { low: 'debug', medium: 'warn', high: 'error', critical: 'error' } as const;

function getUserFriendlyMessage(category: ErrorCategory): string {
  if (category === ErrorCategory.NETWORK) return translate('err.network_error');
  if (category === ErrorCategory.AUTHENTICATION) return translate('err.request_unauthorized');
  return translate(category === ErrorCategory.VALIDATION ? 'err.form_invalid' : 'err.unknown_generic');
}

interface HandlingOptions {
  readonly logToConsole?: boolean;
  readonly emitEvent?: boolean;
  readonly userFriendly?: boolean;
}

const log = logger('ErrorHandling');

function report(
  info: ErrorInfo,
  context = 'unknown context',
  { logToConsole = true, emitEvent = false, userFriendly = false }: HandlingOptions = {},
) {
  const { message, category, severity, originalError } = info;
  const logLevel = LOG_LEVELS[severity];
  if (logToConsole) log[logLevel](`Error in ${context}`, { message, category, severity }, originalError);
  if (emitEvent) {
    const event = { ...info, feature: category, result: severity, reason: message };
    emitSystemEvent(Events.SYSTEM_ERROR, event, EventSource.SYSTEM, 'errorHandling');
  }
  return {
    handled: true,
    shouldRetry: category === ErrorCategory.NETWORK && severity !== ErrorSeverity.CRITICAL,
    ...(userFriendly && { userMessage: getUserFriendlyMessage(category) }),
    logLevel,
  } as const;
}

export const handleError = (error: unknown, context?: string, options?: HandlingOptions) =>
  report(processError(error, context), context, options);

type Outcome<T> = { readonly success: true; readonly data: T } | { readonly success: false; readonly error: ErrorInfo };

function fail(cause: unknown, context?: string): Outcome<never> {
  const error = processError(cause, context);
  report(error, context, { emitEvent: true });
  return { success: false, error };
}

export async function safeAsync<T>(operation: () => Promise<T>, context?: string): Promise<Outcome<T>> {
  try {
    return { success: true, data: await operation() };
  } catch (cause) {
    return fail(cause, context);
  }
}

export function safeSync<T>(operation: () => T, context?: string): Outcome<T> {
  try {
    return { success: true, data: operation() };
  } catch (cause) {
    return fail(cause, context);
  }
}
