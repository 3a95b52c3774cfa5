import { onReset } from '../standIns/resets';
import type { CrashReport, CrashService, CrashServiceOptions } from './types';

/** Reports that would have been sent; nothing leaves the browser. */
const sentReports: CrashReport[] = [];
const KEPT_REPORTS = 50;

let options: CrashServiceOptions | undefined;

export const crashService: CrashService = {
  get isStarted() {
    return options !== undefined;
  },
  start: (given) => {
    options = given;
  },
  notify: (originalError, edit) => {
    const error = originalError instanceof Error ? originalError : new Error(String(originalError));
    const report: CrashReport = { error, originalError, severity: 'warning', metadata: {} };
    edit?.(report);
    if (!options?.filter(report)) return;
    sentReports.push(report);
    if (sentReports.length > KEPT_REPORTS) sentReports.shift();
  },
  breadcrumb: () => undefined,
  setUser: () => undefined,
  setMetadata: () => undefined,
  errorBoundary: null,
};

export const crashControls = {
  crashReports: sentReports as readonly CrashReport[],
};

onReset(() => {
  options = undefined;
  sentReports.length = 0;
});
