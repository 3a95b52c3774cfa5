/** Makes a widget of what defines it, and tells others that there is one. */
import { messageOr } from '@/core/errors/caught';
import { type EventBus, EventSource } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import type { BaseWidget } from '../baseWidget';
import { getAvailableTemplateKeys, hasWidgetTemplate } from '../definitions/templates';
import type { WidgetContext, WidgetDefinition } from '../types';
import type { WidgetKind } from '../vocabulary';

const EMITTER = 'WidgetFactory';

/** Knows the class of each kind, and the services that it works with. */
export type CreateWidget = (definition: WidgetDefinition, context: WidgetContext) => BaseWidget;

export class WidgetFactory {
  constructor(
    private readonly create: CreateWidget,
    private readonly bus: Pick<EventBus, 'emit'>,
  ) {}

  supportsKind(kind: unknown): kind is WidgetKind {
    return hasWidgetTemplate(kind);
  }

  getSupportedKinds(): readonly WidgetKind[] {
    return getAvailableTemplateKeys();
  }

  createWidget(definition: WidgetDefinition, context: WidgetContext): BaseWidget {
    const { id, kind, key } = definition;
    const source = EventSource.SYSTEM;
    try {
      if (!this.supportsKind(kind)) throw new Error(`Invalid widget kind: ${kind}`);
      const widget = this.create(definition, context);
      this.bus.emit(Events.WIDGET_CREATED, { id, kind, key, source }, EMITTER);
      return widget;
    } catch (cause) {
      this.bus.emit(Events.WIDGET_ERROR, { id, kind, key, error: messageOr(cause), source }, EMITTER);
      throw cause;
    }
  }
}
