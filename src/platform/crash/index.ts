import * as Sentry from '@sentry/react-native';
import { createElement } from 'react';
import type { CrashReport, CrashService, ErrorBoundaryProps } from './types';

type Hint = Parameters<NonNullable<Sentry.ReactNativeOptions['beforeSend']>>[1];
type EditReport = (report: CrashReport) => void;

/** Kinds of the trail that the library leaves by itself, by its own names for them. */
const AUTOMATIC_TRAIL: Record<string, string> = {
  console: 'log',
  navigation: 'navigation',
  touch: 'user',
  'device.event': 'state',
  'app.lifecycle': 'state',
  fetch: 'request',
  http: 'request',
  xhr: 'request',
};

const CrashBoundary = ({ children, fallback }: ErrorBoundaryProps) =>
  createElement(Sentry.ErrorBoundary, { fallback }, children);

const SEVERITIES = ['error', 'warning', 'info'] as const;

/** The library keeps only the last value of a section. */
const sections = new Map<string, Record<string, unknown>>();

function toReport(event: Sentry.ErrorEvent, hint: Hint): CrashReport {
  const { originalException } = hint;
  return {
    error: originalException instanceof Error ? originalException : new Error(event.message ?? 'Unknown error'),
    originalError: originalException,
    severity: SEVERITIES.find((severity) => severity === event.level),
    metadata: {},
  };
}

export const crashService: CrashService = {
  get isStarted() {
    return Sentry.getClient() !== undefined;
  },
  start: ({ apiKey, appVersion, releaseStage, breadcrumbTypes, filter }) => {
    if (!apiKey) return;
    Sentry.init({
      dsn: apiKey,
      release: appVersion,
      environment: releaseStage,
      beforeBreadcrumb: (crumb) => {
        const type = AUTOMATIC_TRAIL[crumb.category ?? ''] ?? crumb.category ?? '';
        return breadcrumbTypes.includes(type) ? crumb : null;
      },
      beforeSend: (event, hint) => {
        const report = toReport(event, hint);
        const { edit }: { edit?: EditReport } = hint.data ?? {};
        edit?.(report);
        if (!filter(report)) return null;
        return {
          ...event,
          level: report.severity ?? event.level,
          transaction: report.context ?? event.transaction,
          fingerprint: report.groupingHash ? [report.groupingHash] : event.fingerprint,
          contexts: { ...event.contexts, ...report.metadata },
        };
      },
    });
  },
  notify: (error, edit) => {
    Sentry.captureException(error, { data: { edit } });
  },
  breadcrumb: (message, data, type = 'manual') => Sentry.addBreadcrumb({ message, data, category: type }),
  setUser: (id, username) => Sentry.setUser(id ? { id, username } : null),
  setMetadata: (section, values) => {
    const all = { ...sections.get(section), ...values };
    sections.set(section, all);
    // Under the plain name it would take the place of what the library itself knows of the device.
    Sentry.setContext(`Orvik ${section}`, all);
  },
  errorBoundary: CrashBoundary,
};
