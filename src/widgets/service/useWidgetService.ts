/** The widgets of cards for screens that may be drawn while the person signs out: then there are none. */
import { getPartyServices, hasPartyServices } from '@/core/services';
import type { WidgetService } from './widgetService';

export const getCachedWidgetService = (): WidgetService | null =>
  hasPartyServices() ? getPartyServices().widgetService : null;

export function useWidgetService(): { readonly service: WidgetService | null; readonly isInitializing: boolean } {
  const service = getCachedWidgetService();
  return { service, isInitializing: service === null };
}
