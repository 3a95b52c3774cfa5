import { passingTraitsOf } from '@/core/errors/actionErrors';
import { AppError } from '@/core/errors/appError';
import { messageOf } from '@/core/errors/caught';
import { ACTION } from '@/core/errors/codes';
import { translate } from '@/core/i18n/translate';
import { getField, type PlainObject } from '@/core/util/objects';

export const ErrorSeverity = { LOW: 'low', MEDIUM: 'medium', HIGH: 'high', CRITICAL: 'critical' } as const;
export type ErrorSeverity = (typeof ErrorSeverity)[keyof typeof ErrorSeverity];

export const ErrorCategory = {
  VALIDATION: 'validation',
  CONTEXT: 'context',
  BUSINESS_RULE: 'business_rule',
  PERMISSION: 'permission',
  NETWORK: 'network',
  SYSTEM: 'system',
  USER_INPUT: 'user_input',
} as const;
export type ErrorCategory = (typeof ErrorCategory)[keyof typeof ErrorCategory];

export const RecoveryStrategy = {
  RETRY: 'retry',
  FALLBACK: 'fallback',
  USER_INTERVENTION: 'user_intervention',
  ABORT: 'abort',
  IGNORE: 'ignore',
} as const;
export type RecoveryStrategy = (typeof RecoveryStrategy)[keyof typeof RecoveryStrategy];

interface Issue {
  readonly message: string;
}

interface Classification {
  readonly severity: ErrorSeverity;
  readonly category: ErrorCategory;
  readonly recoveryStrategy: RecoveryStrategy;
}

interface CommandErrorOptions extends Partial<Classification> {
  /** Without it, what has failed below decides. False keeps everybody from trying again by themselves. */
  readonly retryable?: boolean;
  /** Fit to be shown to the person. */
  readonly userMessage?: string;
  readonly technicalDetails?: PlainObject;
  readonly originalError?: unknown;
  readonly validationErrors?: readonly Issue[];
  readonly contextErrors?: readonly Issue[];
  readonly businessRuleErrors?: readonly Issue[];
}

/** What a command class throws at bad input, a missing record, or a failure from below, which it hands on. */
export class CommandError extends AppError {
  readonly severity: ErrorSeverity;
  readonly category: ErrorCategory;
  readonly recoveryStrategy: RecoveryStrategy;
  readonly retryable: boolean;
  readonly userMessage?: string;
  readonly validationErrors?: readonly Issue[];
  readonly contextErrors?: readonly Issue[];
  readonly businessRuleErrors?: readonly Issue[];

  constructor(code: string, message?: string | null, options: CommandErrorOptions = {}) {
    const { originalError: cause, technicalDetails: details } = options;
    super({ code, message: message ?? undefined, details, cause, statusCode: getField(cause, 'statusCode', 'number') });
    this.name = 'CommandError';
    const below = passingTraitsOf(cause);
    const isNetwork = below !== undefined && below.category !== 'system';
    this.severity = options.severity ?? ErrorSeverity.MEDIUM;
    this.category = options.category ?? (isNetwork ? ErrorCategory.NETWORK : ErrorCategory.SYSTEM);
    this.recoveryStrategy = options.recoveryStrategy ?? (below ? RecoveryStrategy.RETRY : RecoveryStrategy.ABORT);
    this.retryable = options.retryable ?? below !== undefined;
    this.userMessage = options.userMessage;
    this.validationErrors = options.validationErrors;
    this.contextErrors = options.contextErrors;
    this.businessRuleErrors = options.businessRuleErrors;
  }

  getUserMessage(): string {
    return this.userMessage || this.message;
  }

  isRetryable(): boolean {
    return this.retryable;
  }

  getClassification(): Classification {
    const { severity, category, recoveryStrategy } = this;
    return { severity, category, recoveryStrategy };
  }
}

const listed = (issues: readonly Issue[]): string => issues.map(({ message }) => message).join(', ');

export const createValidationError = (
  validationErrors: readonly Issue[],
  userMessage = translate('actions.failures.input'),
): CommandError =>
  new CommandError(ACTION.ACTION_VALIDATION_ERROR, `Validation failed: ${listed(validationErrors)}`, {
    severity: ErrorSeverity.LOW,
    category: ErrorCategory.VALIDATION,
    recoveryStrategy: RecoveryStrategy.USER_INTERVENTION,
    userMessage,
    validationErrors,
  });

export const createContextError = (
  contextErrors: readonly Issue[],
  userMessage = translate('actions.failures.context'),
): CommandError =>
  new CommandError(ACTION.ACTION_CONTEXT_RESOLUTION_FAILED, `Context resolution failed: ${listed(contextErrors)}`, {
    severity: ErrorSeverity.HIGH,
    category: ErrorCategory.CONTEXT,
    recoveryStrategy: RecoveryStrategy.RETRY,
    retryable: true,
    userMessage,
    contextErrors,
  });

export const createBusinessRuleError = (
  businessRuleErrors: readonly Issue[],
  userMessage = translate('actions.failures.rule'),
): CommandError =>
  new CommandError(ACTION.ACTION_BUSINESS_RULE_VIOLATION, `Business rule violation: ${listed(businessRuleErrors)}`, {
    category: ErrorCategory.BUSINESS_RULE,
    recoveryStrategy: RecoveryStrategy.USER_INTERVENTION,
    userMessage,
    businessRuleErrors,
  });

export const createPermissionError = (
  permission: string,
  userMessage = translate('actions.failures.permission'),
): CommandError =>
  new CommandError(ACTION.ACTION_PERMISSION_DENIED, `Permission denied: ${permission}`, {
    severity: ErrorSeverity.HIGH,
    category: ErrorCategory.PERMISSION,
    recoveryStrategy: RecoveryStrategy.USER_INTERVENTION,
    userMessage,
    technicalDetails: { permission },
  });

export const createNetworkError = (
  originalError: unknown,
  userMessage = translate('actions.failures.network'),
): CommandError =>
  new CommandError(ACTION.ACTION_NETWORK_ERROR, messageOf(originalError), {
    category: ErrorCategory.NETWORK,
    recoveryStrategy: RecoveryStrategy.RETRY,
    retryable: true,
    userMessage,
    originalError,
  });

export const createSystemError = (
  originalError: unknown,
  userMessage = translate('actions.failures.system'),
): CommandError =>
  new CommandError(ACTION.ACTION_SYSTEM_ERROR, messageOf(originalError), {
    severity: ErrorSeverity.CRITICAL,
    category: ErrorCategory.SYSTEM,
    recoveryStrategy: RecoveryStrategy.ABORT,
    retryable: false,
    userMessage,
    originalError,
  });
