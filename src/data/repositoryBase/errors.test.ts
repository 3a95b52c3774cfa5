import { AppError } from '@/core/errors/appError';
import { isRepositoryError, REPOSITORY_ERROR_CODES, RepositoryErrorFactory } from './errors';

const { DATABASE_OPERATION_ERROR } = REPOSITORY_ERROR_CODES;

it('keeps a repository error as it is', () => {
  const error = RepositoryErrorFactory.entityNotFound('Card', 'c1');
  expect(RepositoryErrorFactory.fromUnknown(error, 'find')).toBe(error);
  expect(error).toMatchObject({ code: 'repository_not_found', message: "Card with identifier 'c1' not found" });
});

const offline = new AppError({ code: 'network_offline', message: 'no network' });
it.each([
  { caught: 'plain text', message: 'plain text', cause: undefined },
  { caught: offline, message: 'no network', cause: offline },
])('gives $caught a repository code', ({ caught, message, cause }) => {
  expect(isRepositoryError(caught)).toBe(false);
  const error = RepositoryErrorFactory.fromUnknown(caught, 'find', { schemaName: 'Card' });
  expect(error).toMatchObject({ code: DATABASE_OPERATION_ERROR, message });
  expect(error.details).toEqual({ operation: 'find', schemaName: 'Card' });
  expect(error.cause).toBe(cause);
  expect('cause' in error).toBe(cause !== undefined);
});

it('takes an error for one of its own only when it is an AppError', () => {
  expect(isRepositoryError(Object.assign(new Error('x'), { code: DATABASE_OPERATION_ERROR }))).toBe(false);
});
