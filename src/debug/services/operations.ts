import { getPartyServices } from '@/core/services';
import { readMachinery } from './machinery';

export interface Operation {
  readonly name: string;
  /** Those without a usual value. */
  readonly leastValues: number;
  readonly call: (...values: readonly unknown[]) => unknown;
}

/** Where the members end that all objects have. */
const ENDS: readonly unknown[] = [Object.prototype, Function.prototype, null];

/** Those of its class and of the classes that this one extends. Nothing is read: what a getter does may be slow. */
function operationsOf(name: string, service: object): Operation[] {
  const found = new Map<string, Operation>();
  for (let part = service; !ENDS.includes(part); part = Object.getPrototypeOf(part)) {
    for (const [key, { value }] of Object.entries(Object.getOwnPropertyDescriptors(part))) {
      if (typeof value !== 'function' || key === 'constructor' || found.has(key)) continue;
      const call = (...values: readonly unknown[]): unknown => Reflect.apply(value, service, values);
      found.set(key, { name: `${name}.${key}`, leastValues: value.length, call });
    }
  }
  return [...found.values()];
}

/** By name, each service's own together. */
export const readOperations = (): Operation[] =>
  Object.entries({ ...readMachinery(), ...getPartyServices() })
    .flatMap(([name, owner]) => (Object(owner) === owner ? operationsOf(name, Object(owner)) : []))
    .sort((one, other) => one.name.localeCompare(other.name));
