/** Words of a crash report's "watchdog" section, by which whoever watches the reports sorts them. */
export const WatchdogTopic = {
  ERROR: 'error',
  WARN: 'warn',
  INFO: 'info',
  DEBUG: 'debug',
  PERFORMANCE: 'performance',
  SECURITY: 'security',
  BUSINESS: 'business',
  SYSTEM: 'system',
  NETWORK: 'network',
  DATABASE: 'database',
} as const;

export const WatchdogPriority = {
  CRITICAL: 'critical',
  HIGH: 'high',
  MEDIUM: 'medium',
  LOW: 'low',
  INFO: 'info',
} as const;
