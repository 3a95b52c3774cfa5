/**
 * The way to the crash-reporting service. It never throws: whoever reports a failure must not
 * run into another one. Before a successful start every call does nothing.
 */
import type { ComponentType } from 'react';
import { isNonActionableError } from '@/core/errors/appError';
import { describeThrownValue } from '@/core/errors/thrownValue';
import { logger } from '@/core/log/logger';
import { buildSettings } from '@/core/settings/buildSettings';
import { isError, type PlainObject } from '@/core/util/objects';
import { crashService } from '@/platform/crash';
import type { CrashReport, ErrorBoundaryProps } from '@/platform/crash/types';
import { deviceFacts } from '@/platform/device';
import { FallbackErrorBoundary } from './FallbackErrorBoundary';

const log = logger('CrashReporter');

const BREADCRUMB_TYPES = ['error', 'log', 'manual', 'navigation', 'process', 'state', 'user'];

/** Tells apart reports of thrown values that have no stack: by class, else by how they begin. */
function addThrownValue(report: CrashReport): void {
  const { rawType, constructorName, preview } = describeThrownValue(report.originalError);
  const kind = rawType === 'object' ? (constructorName ?? 'plain') : preview.slice(0, 40);
  report.groupingHash = `non-error:js:${rawType}:${kind}`;
  report.metadata.nonError = { capturedBy: 'js', errorClass: report.error.name, rawType, constructorName, preview };
}

function filter(report: CrashReport): boolean {
  const { originalError } = report;
  if (isNonActionableError(originalError)) return false;
  if (originalError !== undefined && originalError !== null && !isError(originalError)) addThrownValue(report);
  return true;
}

function guarded(operation: string, work: () => void): void {
  try {
    work();
  } catch (cause) {
    log.warn('Crash reporting failed', { operation }, cause);
  }
}

function isReady(): boolean {
  try {
    return crashService.isStarted;
  } catch {
    return false;
  }
}

const whenReady = (operation: string, work: () => void): void => {
  if (isReady()) guarded(operation, work);
};

async function addDeviceId(): Promise<void> {
  try {
    const deviceId = await deviceFacts.uniqueId();
    crashService.setMetadata('device', { deviceId });
  } catch (cause) {
    log.warn('Crash reporting failed', { operation: 'setUser' }, cause);
  }
}

export const crashReporter = {
  isReady,

  initialize(): void {
    guarded('initialize', () => {
      crashService.start({
        apiKey: buildSettings.crashReportingKey,
        appVersion: deviceFacts.appVersion,
        releaseStage: buildSettings.environment,
        breadcrumbTypes: BREADCRUMB_TYPES,
        filter,
      });
      const { appVersion: version, buildNumber, packageId: bundleId, isTablet } = deviceFacts;
      crashService.setMetadata('app', { version, buildNumber, bundleId, isTablet });
    });
  },

  /** `edit` may change the report before it is sent. */
  notify(error: unknown, edit?: (report: CrashReport) => void): void {
    whenReady('notify', () => crashService.notify(error, edit));
  },

  breadcrumb(message: string, metadata?: PlainObject, type?: string): void {
    whenReady('breadcrumb', () => crashService.breadcrumb(message, metadata, type));
  },

  /** Without an id reports name nobody. */
  setUser(id?: string | null, name?: string): void {
    whenReady('setUser', () => {
      crashService.setUser(id || undefined, id ? name : undefined);
      if (id) void addDeviceId();
    });
  },

  clearUser(): void {
    crashReporter.setUser();
  },

  metadata(tab: string, key: string, value: unknown): void {
    whenReady('metadata', () => crashService.setMetadata(tab, { [key]: value }));
  },

  getErrorBoundary(): ComponentType<ErrorBoundaryProps> {
    return (isReady() && crashService.errorBoundary) || FallbackErrorBoundary;
  },
};
