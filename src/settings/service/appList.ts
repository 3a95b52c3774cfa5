/** Which other apps the settings ask to look for: lists of app ids by country, "*" for every country. */
import { getPartyServices } from '@/core/services';

export type AppListConfig = Readonly<Record<string, readonly string[]>>;

const MAX_APPS = 30;

export const getAppListConfig = (): AppListConfig =>
  getPartyServices().settingsService.getApp<AppListConfig>('apps') ?? { '*': [] };

export const getAppIdsForCountry = (config: AppListConfig, country: string): string[] => [
  ...new Set([...(config[country] ?? []), ...(config['*'] ?? [])]),
];

export const applyAppLimit = (ids: readonly string[], limit = MAX_APPS): string[] => ids.slice(0, limit);
