import { AppError } from '@/core/errors/appError';
import { messageOr } from '@/core/errors/caught';
import { SYSTEM } from '@/core/errors/codes';

export const orderFailure = (operation: string, cause: unknown): AppError =>
  new AppError({ code: SYSTEM.SYSTEM_ORDER_ERROR, message: `Failed to ${operation}: ${messageOr(cause)}`, cause });
