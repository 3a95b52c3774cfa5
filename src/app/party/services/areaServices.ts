import type { BaseActionCommand } from '@/actions/command/baseCommand';
import type { CommandTable } from '@/actions/service/commandRegistry';
import { getPartyServices, type PartyServices } from '@/core/services';
import type { CreateWidget } from '@/widgets/service/widgetFactory';
import type { Foundation, Given } from '../areas/area';
import { areaServices, commands, widgetClasses } from '../areas/list';

export const commandTable = Object.fromEntries(
  Object.entries<(object: never) => BaseActionCommand>(commands).map(([object, build]) => [
    object,
    () => build(object as never),
  ]),
) as CommandTable;

export const createWidget: CreateWidget = (definition, context) => {
  const WidgetClass = widgetClasses[definition.kind]();
  return new WidgetClass(definition, context, getPartyServices());
};

/** Each service is built when it is first read, so that their wiring need not follow an order. */
export function buildAreaServices(foundation: Foundation, personId: string | null): PartyServices {
  const services = { ...foundation } as PartyServices;
  const given: Given = { personId, commands: commandTable, createWidget };
  for (const [name, build] of Object.entries<(all: PartyServices, given: Given) => object>(areaServices)) {
    let service: object | undefined;
    const get = (): object => {
      service ??= build(services, given);
      return service;
    };
    Object.defineProperty(services, name, { enumerable: true, get });
  }
  // Some of them listen from now on, whether anybody asks for them or not.
  return { ...services };
}
