/** From onboarding to the signed-in mode: what must be in place before the latter's shell is shown. */
import { ErrorCategory, ErrorHandler, ErrorSeverity } from '@/core/errors/errorHandler';
import type { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { type AuthRecord, verifyAuthState } from '@/data/auth/authState';
import { DatabaseManager } from '@/data/database/manager';
import { resetReceptionStore } from '@/data/store/reception';

/** What onboarding tells at its end. A sign-in by passkey knows less than a whole journey. */
export interface ReceptionContext {
  userId: string;
  phoneNumber?: string | null;
  journey?: string | null;
  hasStartupCard?: boolean | null;
  deviceCapabilities?: Record<string, unknown> | null;
  completedAt?: number | null;
}

interface HandOff {
  userId: string;
  phoneNumber: string;
  journey: string;
  hasStartupCard: boolean;
  deviceCapabilities: Record<string, unknown>;
  completedAt: number;
  authState: AuthRecord;
}

const log = logger('bootstrapHandoff');

const missing = (field: string): string => `Missing ${field} in reception context`;

async function requireUser({ userId }: ReceptionContext): Promise<void> {
  if (userId) return;
  const errors = [missing('userId')];
  const error = new Error(`Reception handoff validation failed: ${errors.join(', ')}`);
  log.error('Handoff validation failed', { errors });
  await ErrorHandler.handleError(error, ErrorCategory.VALIDATION, ErrorSeverity.HIGH, {
    metadata: { phase: 'handoff_validation', errors },
  });
  throw error;
}

async function openDatabase(): Promise<void> {
  try {
    await DatabaseManager.initialize();
  } catch (cause) {
    log.error('Database initialization failed during handoff', {}, cause);
    await ErrorHandler.handleError(cause, ErrorCategory.DATABASE, ErrorSeverity.CRITICAL, {
      metadata: { phase: 'database_init' },
    });
    throw cause;
  }
}

export async function executeReceptionToPartyHandoff(context: ReceptionContext): Promise<HandOff> {
  await requireUser(context);
  const { userId, phoneNumber, journey, hasStartupCard, deviceCapabilities, completedAt } = context;
  const warnings = Object.entries({ phoneNumber, journey, deviceCapabilities })
    .filter(([, value]) => !value)
    .map(([field]) => missing(field));
  if (warnings.length > 0) log.warn('Handoff validation warnings', { warnings });
  const authState = await verifyAuthState();
  await openDatabase();
  resetReceptionStore();
  return {
    userId,
    phoneNumber: phoneNumber ?? '',
    journey: journey ?? 'UNKNOWN',
    hasStartupCard: hasStartupCard ?? false,
    deviceCapabilities: deviceCapabilities ?? {},
    completedAt: completedAt ?? Date.now(),
    authState,
  };
}

declare module '@/core/events/bus' {
  interface EventPayloads {
    [Events.RECEPTION_COMPLETED]: ReceptionContext;
  }
}
