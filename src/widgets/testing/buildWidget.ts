/** A widget as the widget service would have it on a card, with only the services that it needs. */
import { OrvikEventEmitter } from '@/core/events/bus';
import type { PlainObject } from '@/core/util/objects';
import type { BaseWidget } from '../baseWidget';
import { readDefinition } from '../definitions/readDefinition';
import type { WidgetServices } from '../services';
import type { WidgetContext, WidgetDefinition } from '../types';

export const ON_CARD = { cardId: 'c1', personId: 'anna' };

interface Heard {
  readonly event: string;
  readonly data: unknown;
}

export async function buildWidget<Services extends WidgetServices, Widget extends BaseWidget>(
  Widget: new (definition: WidgetDefinition, context: WidgetContext, services: Services) => Widget,
  fields: PlainObject,
  services: object,
  more: PlainObject = {},
): Promise<{ widget: Widget; bus: OrvikEventEmitter; heard: (event: string) => unknown[] }> {
  const bus = new OrvikEventEmitter();
  const published: Heard[] = [];
  const emit = bus.emit.bind(bus);
  bus.emit = (event, data, emitter) => {
    published.push({ event, data });
    emit(event, data, emitter);
  };
  const context = {
    ...ON_CARD,
    card: { id: 'c1', masterId: 'm1', sharings: [] },
    cardMaster: { id: 'm1', name: 'Café' },
    acl: [],
    ...more,
  } as unknown as WidgetContext;
  const definition = readDefinition({ key: String(fields.kind), ...fields }, 'c1');
  if (!definition) throw new Error('No widget');
  const widget = new Widget(definition, context, { eventEmitter: bus, ...services } as unknown as Services);
  await widget.initialize();
  return { widget, bus, heard: (event) => published.filter((one) => one.event === event).map(({ data }) => data) };
}
