/** Loaded before anything else of the app, so that no later failure goes unnoticed. */
import { crashReporter } from '@/core/crash/crashReporter';
import { initializeErrorHandler } from '@/core/errors/errorHandler';

export const ERROR_HANDLING = { enableUserFeedback: true, enableCrashReporting: false };

crashReporter.initialize();
initializeErrorHandler(ERROR_HANDLING);
