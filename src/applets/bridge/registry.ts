/** The bridges by the id of the widget that their page belongs to, so that its web view finds them. */
import type { AppBridge } from './appBridge';

const bridges = new Map<string, AppBridge>();

export const getAppBridge = (widgetId: string): AppBridge | undefined => bridges.get(widgetId);

export function registerAppBridge(bridge: AppBridge): void {
  bridges.set(bridge.widgetId, bridge);
}

/** Once its page has closed; a later bridge of the same widget stays. */
export function unregisterAppBridge(bridge: AppBridge): void {
  bridge.whenClosed(() => {
    if (bridges.get(bridge.widgetId) === bridge) bridges.delete(bridge.widgetId);
  });
}
