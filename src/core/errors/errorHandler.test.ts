import { crashReporter } from '@/core/crash/crashReporter';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { translate } from '@/core/i18n/translate';
import { crashControls } from '@/platform/crash/index.web';
import { uncaught } from '@/platform/uncaught';
import { ErrorCategory, ErrorHandler, ErrorSeverity, initializeErrorHandler } from './errorHandler';

const { DATABASE, NETWORK, PERMISSION } = ErrorCategory;
const { CRITICAL, HIGH, LOW, MEDIUM } = ErrorSeverity;
const lastReport = () => crashControls.crashReports.at(-1);

beforeAll(() => crashReporter.initialize());
afterEach(() => ErrorHandler.dispose());

it.each([
  [PERMISSION, HIGH, true],
  [PERMISSION, MEDIUM, false],
  [NETWORK, CRITICAL, true],
  [DATABASE, CRITICAL, false],
])('shows a %s error of severity %i to the person: %s', async (category, severity, shown) => {
  const dialogs = jest.fn();
  const release = globalEventEmitter.on(Events.UI_DIALOG_SHOW, dialogs);
  const { userMessage } = await ErrorHandler.handleError(new Error('x'), category, severity);
  expect(dialogs.mock.calls).toEqual(
    shown
      ? [[{ title: translate('err.title'), message: userMessage, buttons: [{ text: translate('buttons.ok') }] }]]
      : [],
  );
  release();
});

it('announces every error, keeps the newest hundred and counts them', async () => {
  const announced = jest.fn();
  const release = globalEventEmitter.on(Events.APP_ERROR, announced);
  initializeErrorHandler();
  for (let number = 1; number <= 101; number++) {
    await ErrorHandler.handleError(`error ${number}`, NETWORK, number === 101 ? CRITICAL : LOW);
  }
  release();
  expect(announced).toHaveBeenLastCalledWith({ feature: 'network', reason: 'error 101' });
  const statistics = ErrorHandler.getErrorStatistics();
  expect(statistics).toMatchObject({ totalErrors: 100, errorsByCategory: { network: 100, database: 0 } });
  expect(statistics.errorsBySeverity).toEqual({ 0: 99, 1: 0, 2: 0, 3: 1 });
  expect(statistics.recentErrors.map(({ message }) => message)).toEqual(
    Array.from({ length: 10 }, (_, index) => `error ${index + 92}`),
  );
  expect(ErrorHandler.getHealth()).toMatchObject({ criticalErrorCount: 1, lastError: { message: 'error 101' } });
});

it('hooks in once for each mode and leaves the former hooks as they were', () => {
  const former = jest.fn();
  uncaught.setErrorHandler(former);
  uncaught.setRejectionHandler(undefined);
  for (let mode = 0; mode < 3; mode++) {
    initializeErrorHandler();
    initializeErrorHandler();
    uncaught.getRejectionHandler()?.(new Error('lost'));
    expect(ErrorHandler.getErrorStatistics().totalErrors).toBe(1);
    ErrorHandler.dispose();
  }
  expect(uncaught.getErrorHandler()).toBe(former);
  expect(uncaught.getRejectionHandler()).toBeUndefined();
  initializeErrorHandler();
  const error = new Error('fatal');
  uncaught.getErrorHandler()?.(error, true);
  expect(former.mock.calls).toEqual([[error, true]]);
  expect(ErrorHandler.getHealth().lastError).toMatchObject({ severity: CRITICAL, category: 'system' });
});

it('describes a thrown value that is no error, so that its origin can be found', () => {
  initializeErrorHandler();
  uncaught.getErrorHandler()?.({ reason: 'odd' }, true);
  expect(lastReport()).toMatchObject({
    context: 'NonErrorThrown:global_error_handler',
    severity: 'error',
    groupingHash: 'non-error:object:Object:{"reason":"odd"}',
    metadata: { nonError: { rawType: 'object', keys: ['reason'], isFatal: true } },
  });
  uncaught.getErrorHandler()?.('plain text', false);
  expect(ErrorHandler.getHealth().lastError).toMatchObject({ code: 'Error', message: 'plain text' });
  expect(() => uncaught.getErrorHandler()?.(null, false)).not.toThrow();
});

it('reports grave errors when told to, and never those of the network', async () => {
  initializeErrorHandler({ enableCrashReporting: true });
  await ErrorHandler.handleError(new Error('disk full'), DATABASE, HIGH);
  expect(lastReport()).toMatchObject({
    context: '[ErrorHandler]database',
    severity: 'warning',
    metadata: { watchdog: { topic: 'error', priority: 'low', data: { category: 'database' } } },
  });
  const count = crashControls.crashReports.length;
  await ErrorHandler.handleError(Object.assign(new Error('offline'), { code: 'ECONNREFUSED' }), DATABASE, HIGH);
  await ErrorHandler.handleError(new Error('small'), DATABASE, MEDIUM);
  expect(crashControls.crashReports).toHaveLength(count);
});
