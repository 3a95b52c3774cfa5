import { AppError } from '@/core/errors/appError';
import type { ErrorCode } from '@/core/errors/codes';

/** What a command class throws at bad input or a missing record. How grave it is follows from its code alone. */
export class CommandError extends AppError {
  constructor(code: ErrorCode, message: string) {
    super({ code, message });
    this.name = 'CommandError';
  }
}
