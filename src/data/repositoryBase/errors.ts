import { AppError } from '@/core/errors/appError';
import { REPOSITORY } from '@/core/errors/codes';

export const REPOSITORY_ERROR_CODES = {
  ENTITY_NOT_FOUND: REPOSITORY.REPOSITORY_NOT_FOUND,
  VALIDATION_ERROR: REPOSITORY.REPOSITORY_VALIDATION_ERROR,
  DATABASE_OPERATION_ERROR: REPOSITORY.REPOSITORY_OPERATION_FAILED,
  CONCURRENCY_CONFLICT: REPOSITORY.REPOSITORY_CONFLICT,
  BUSINESS_RULE_VIOLATION: REPOSITORY.REPOSITORY_BUSINESS_RULE_VIOLATION,
  CONFIGURATION_ERROR: REPOSITORY.REPOSITORY_CONFIG_ERROR,
  PERFORMANCE_THRESHOLD_EXCEEDED: REPOSITORY.REPOSITORY_PERFORMANCE_ERROR,
} as const;

const CODE_PREFIX = 'repository_';

export interface ValidationEntry {
  field: string;
  message: string;
  code: string;
  value?: unknown;
}

type Details = Record<string, unknown>;

function failure(code: string, message: string, details: Details, cause?: unknown): AppError {
  return new AppError({ code, message, details, ...(cause === undefined ? {} : { cause }) });
}

export function isRepositoryError(value: unknown): value is AppError {
  return value instanceof AppError && value.code.startsWith(CODE_PREFIX);
}

/** The last argument of each builder is laid over the details that it sets itself. */
export const RepositoryErrorFactory = {
  entityNotFound(entityType: string, identifier: string, extra?: Details): AppError {
    const message = `${entityType} with identifier '${identifier}' not found`;
    return failure(REPOSITORY_ERROR_CODES.ENTITY_NOT_FOUND, message, { entityType, identifier, ...extra });
  },

  validation(message: string, validationErrors: readonly ValidationEntry[], extra?: Details): AppError {
    return failure(REPOSITORY_ERROR_CODES.VALIDATION_ERROR, message, { validationErrors, ...extra });
  },

  databaseOperation(operation: string, reason: string, cause?: unknown, extra?: Details): AppError {
    const message = `Database operation '${operation}' failed: ${reason}`;
    return failure(REPOSITORY_ERROR_CODES.DATABASE_OPERATION_ERROR, message, { operation, ...extra }, cause);
  },

  concurrencyConflict(entityType: string, identifier: string, extra?: Details): AppError {
    const message = `Concurrency conflict detected for ${entityType} '${identifier}'`;
    return failure(REPOSITORY_ERROR_CODES.CONCURRENCY_CONFLICT, message, { entityType, identifier, ...extra });
  },

  businessRuleViolation(rule: string, reason: string, extra?: Details): AppError {
    const message = `Business rule violation: ${rule} - ${reason}`;
    return failure(REPOSITORY_ERROR_CODES.BUSINESS_RULE_VIOLATION, message, { rule, ...extra });
  },

  configuration(component: string, issue: string, cause?: unknown, extra?: Details): AppError {
    const message = `Repository configuration error in ${component}: ${issue}`;
    return failure(REPOSITORY_ERROR_CODES.CONFIGURATION_ERROR, message, { component, issue, ...extra }, cause);
  },

  performanceThreshold(operation: string, actualTime: number, threshold: number, extra?: Details): AppError {
    const message = `Operation '${operation}' exceeded performance threshold: ${actualTime}ms > ${threshold}ms`;
    const details = { operation, actualTime, threshold, ...extra };
    return failure(REPOSITORY_ERROR_CODES.PERFORMANCE_THRESHOLD_EXCEEDED, message, details);
  },

  fromUnknown(cause: unknown, operation: string, extra?: Details): AppError {
    if (isRepositoryError(cause)) return cause;
    const details = { operation, ...extra };
    const code = REPOSITORY_ERROR_CODES.DATABASE_OPERATION_ERROR;
    return cause instanceof Error
      ? failure(code, cause.message, details, cause)
      : failure(code, String(cause), details);
  },
};
