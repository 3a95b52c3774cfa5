/** The widget service with what it works with. A screen can have one of its own, which it disposes of. */
import type { EventBus } from '@/core/events/bus';
import type { SessionHolds } from './cardWidgets';
import { type CreateWidget, WidgetFactory } from './widgetFactory';
import { WidgetRegistry } from './widgetRegistry';
import { WidgetService } from './widgetService';

interface Collaborators {
  readonly createWidget: CreateWidget;
  readonly eventEmitter: Pick<EventBus, 'emit'>;
  readonly spotSessionManager: SessionHolds;
}

export function bootstrapWidgetServices({ createWidget, eventEmitter, spotSessionManager }: Collaborators) {
  const widgetFactory = new WidgetFactory(createWidget, eventEmitter);
  const widgetRegistry = new WidgetRegistry();
  const widgetService = new WidgetService(widgetFactory, widgetRegistry, eventEmitter, spotSessionManager);
  return { widgetService, widgetFactory, widgetRegistry };
}
