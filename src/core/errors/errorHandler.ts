/**
 * The last resort for errors: those that a component cannot handle itself, and those that
 * nobody caught. Each becomes a record that is logged, kept for the statistics and announced;
 * grave ones are shown to the person and reported.
 *
 * The hooks come and go with each mode. What was hooked before is kept and put back, or the
 * modes' hooks would pile up and handle one error many times.
 */
import { crashReporter } from '@/core/crash/crashReporter';
import { WatchdogPriority, WatchdogTopic } from '@/core/crash/watchdog';
import { EventSource, emitSystemEvent } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import type { TranslationKey } from '@/core/i18n/tables/en/table';
import { translate } from '@/core/i18n/translate';
import { logger } from '@/core/log/logger';
import { isError } from '@/core/util/objects';
import { uncaught } from '@/platform/uncaught';
import type { RejectionHandler, UncaughtHandler } from '@/platform/uncaught/types';
import { describeThrownValue, errorOf, type ThrownValue } from './thrownValue';

const log = logger('ErrorHandler');

export const ErrorSeverity = { LOW: 0, MEDIUM: 1, HIGH: 2, CRITICAL: 3 } as const;
export type ErrorSeverity = (typeof ErrorSeverity)[keyof typeof ErrorSeverity];

export const ErrorCategory = {
  NETWORK: 'network',
  PERMISSION: 'permission',
  DATABASE: 'database',
  INSTALLATION: 'installation',
  AUTHENTICATION: 'authentication',
  VALIDATION: 'validation',
  SYSTEM: 'system',
  USER_INPUT: 'user_input',
  BUSINESS_LOGIC: 'business_logic',
} as const;
export type ErrorCategory = (typeof ErrorCategory)[keyof typeof ErrorCategory];

interface ErrorHandlerConfig {
  /** Grave network and permission errors raise a dialog. */
  readonly enableUserFeedback: boolean;
  readonly enableCrashReporting: boolean;
  readonly maxErrorHistory: number;
}

interface ErrorContext {
  readonly feature?: string;
  readonly action?: string;
  readonly metadata?: Readonly<Record<string, unknown>>;
}

interface HandledError {
  readonly id: string;
  readonly code: string;
  readonly message: string;
  readonly category: ErrorCategory;
  readonly severity: ErrorSeverity;
  readonly context?: ErrorContext;
  readonly originalError: Error;
  readonly stack?: string;
  readonly userMessage: string;
  readonly details?: object;
}

const DEFAULT_CONFIG: ErrorHandlerConfig = {
  enableUserFeedback: true,
  enableCrashReporting: false,
  maxErrorHistory: 100,
};

const USER_MESSAGE_KEYS: Readonly<Partial<Record<ErrorCategory, TranslationKey>>> = {
  [ErrorCategory.NETWORK]: 'err.network_offline',
  [ErrorCategory.PERMISSION]: 'permissions.generalRequiredMessage',
  [ErrorCategory.INSTALLATION]: 'err.system_installation',
};

function userMessageFor(category: ErrorCategory, severity: ErrorSeverity): string {
  const otherwise = severity === ErrorSeverity.CRITICAL ? 'err.system_critical' : 'err.unknown_generic';
  return translate(USER_MESSAGE_KEYS[category] ?? otherwise);
}

function buildRecord(
  cause: unknown,
  category: ErrorCategory,
  severity: ErrorSeverity,
  context?: ErrorContext,
): HandledError {
  const originalError = errorOf(cause);
  const details = 'details' in originalError ? originalError.details : undefined;
  return {
    id: `error_${Date.now()}_${Math.random().toString(36).slice(2, 11)}`,
    code: originalError.name || 'UnknownError',
    message: originalError.message,
    category,
    severity,
    context,
    originalError,
    stack: originalError.stack,
    userMessage: userMessageFor(category, severity),
    ...(typeof details === 'object' && details !== null && { details }),
  };
}

function logRecord({ category, severity, message, context, originalError }: HandledError): void {
  const text = `[${category.toUpperCase()}] ${message}`;
  if (severity >= ErrorSeverity.HIGH) log.error(text, context, originalError);
  else if (severity === ErrorSeverity.MEDIUM) log.warn(text, context, originalError);
  else log.debug(text, context);
}

function showDialog({ userMessage, message }: HandledError): void {
  emitSystemEvent(
    Events.UI_DIALOG_SHOW,
    { title: translate('err.title'), message: userMessage || message, buttons: [{ text: translate('buttons.ok') }] },
    EventSource.SYSTEM,
  );
}

function reportRecord({ originalError, ...record }: HandledError): void {
  const isCritical = record.severity === ErrorSeverity.CRITICAL;
  const { id, category, severity, userMessage, context, details } = record;
  crashReporter.notify(originalError, (report) => {
    report.context = `[ErrorHandler]${category}`;
    report.severity = isCritical ? 'error' : 'warning';
    report.metadata.watchdog = {
      message: report.context,
      topic: WatchdogTopic.ERROR,
      priority: isCritical ? WatchdogPriority.HIGH : WatchdogPriority.LOW,
      data: { id, category, severity, userMessage, context, details },
      occurredAt: new Date().toISOString(),
    };
  });
}

/** Reported whatever the configuration says: without a stack there is nothing else to find its origin by. */
function reportThrownValue(thrown: ThrownValue, path: string, isFatal: boolean): void {
  const { rawType, constructorName, preview } = thrown;
  const facts = { ...thrown, path, isFatal };
  crashReporter.breadcrumb('Non-Error thrown', facts, 'error');
  const error = new Error(`Non-Error thrown (${rawType}): ${preview}`);
  error.name = 'NonErrorThrown';
  crashReporter.notify(error, (report) => {
    report.context = `NonErrorThrown:${path}`;
    report.groupingHash = `non-error:${rawType}:${constructorName}:${preview.slice(0, 80)}`;
    report.severity = isFatal ? 'error' : 'warning';
    report.metadata.nonError = facts;
  });
}

const countBy = <Key extends string | number>(keys: readonly Key[], values: readonly Key[]) =>
  Object.fromEntries(keys.map((key) => [key, values.filter((value) => value === key).length])) as Record<Key, number>;

class CentralErrorHandler {
  private config = DEFAULT_CONFIG;
  private history: readonly HandledError[] = [];
  private restoreHooks: (() => void) | null = null;

  /** Does nothing while it is initialised. */
  initialize(config: Partial<ErrorHandlerConfig> = {}): void {
    if (this.restoreHooks) return;
    this.config = { ...DEFAULT_CONFIG, ...config };
    this.restoreHooks = this.installHooks();
  }

  async handleError(
    error: unknown,
    category: ErrorCategory,
    severity: ErrorSeverity = ErrorSeverity.MEDIUM,
    context?: ErrorContext,
  ): Promise<HandledError> {
    const record = buildRecord(error, category, severity, context);
    logRecord(record);
    this.history = [...this.history, record].slice(-this.config.maxErrorHistory);
    emitSystemEvent(Events.APP_ERROR, { feature: category, reason: record.message }, EventSource.SYSTEM);
    if (severity < ErrorSeverity.HIGH) return record;
    const canAct = category === ErrorCategory.NETWORK || category === ErrorCategory.PERMISSION;
    if (this.config.enableUserFeedback && canAct) showDialog(record);
    if (this.config.enableCrashReporting) reportRecord(record);
    return record;
  }

  getErrorStatistics() {
    return {
      totalErrors: this.history.length,
      errorsByCategory: countBy(
        Object.values(ErrorCategory),
        this.history.map(({ category }) => category),
      ),
      errorsBySeverity: countBy(
        Object.values(ErrorSeverity),
        this.history.map(({ severity }) => severity),
      ),
      recentErrors: this.history.slice(-10),
    };
  }

  getHealth() {
    return {
      isInitialized: this.restoreHooks !== null,
      config: this.config,
      errorCount: this.history.length,
      criticalErrorCount: this.history.filter(({ severity }) => severity === ErrorSeverity.CRITICAL).length,
      lastError: this.history.at(-1),
    };
  }

  clearHistory(): void {
    this.history = [];
  }

  dispose(): void {
    if (!this.restoreHooks) return;
    this.restoreHooks();
    this.restoreHooks = null;
    this.clearHistory();
  }

  private installHooks(): () => void {
    const formerErrorHandler = uncaught.getErrorHandler();
    const formerRejectionHandler = uncaught.getRejectionHandler();

    const onError: UncaughtHandler = (error, isFatal = false) => {
      this.handleUncaught(error, 'global_error_handler', isFatal);
      formerErrorHandler?.(error, isFatal);
    };
    const onRejection: RejectionHandler = (reason) => {
      this.handleUncaught(reason, 'unhandled_promise_rejection', false);
      try {
        formerRejectionHandler?.(reason);
      } catch (cause) {
        log.warn('Failed to call original unhandled rejection handler', {}, cause);
      }
    };

    uncaught.setErrorHandler(onError);
    uncaught.setRejectionHandler(onRejection);
    return () => {
      uncaught.setErrorHandler(formerErrorHandler);
      uncaught.setRejectionHandler(formerRejectionHandler);
    };
  }

  private handleUncaught(value: unknown, action: string, isFatal: boolean): void {
    const severity = isFatal ? ErrorSeverity.CRITICAL : ErrorSeverity.HIGH;
    if (isError(value)) {
      void this.handleError(value, ErrorCategory.SYSTEM, severity, { action });
      return;
    }
    const nonError = describeThrownValue(value);
    const hook = action === 'global_error_handler' ? 'global error handler' : 'unhandled rejection handler';
    log.error(`Non-Error value reached ${hook}`, { ...nonError, isFatal, action });
    reportThrownValue(nonError, action, isFatal);
    void this.handleError(value, ErrorCategory.SYSTEM, severity, { action, metadata: { nonError } });
  }
}

export const ErrorHandler = new CentralErrorHandler();

export const initializeErrorHandler = (config?: Partial<ErrorHandlerConfig>): void => ErrorHandler.initialize(config);
