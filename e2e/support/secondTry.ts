/**
 * A journey has a real browser, a real clock and a busy machine under it. It may stumble once; the
 * report says which ones did, so that a stumble doesn't become a habit.
 */
jest.retryTimes(1, { logErrorsBeforeRetry: true });
