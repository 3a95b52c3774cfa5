/**
 * Embedded objects and lists as callers get them: ordinary objects and arrays to read,
 * and inside a write their changes are stored with the record that holds them.
 *
 * Reads need no trap, so only the rare write pays for being watched.
 */
import { rowOf } from './record';
import type { Property, Shape } from './shape';
import { fromMixed, type Json, type KeyOfLink, toJson } from './values';

/** The column that a tree of live values belongs to. */
export interface Holder {
  /** Called before each change; throws where none is allowed. */
  beforeChange(): void;
  readonly keyOf: KeyOfLink;
  linked(target: Shape, key: string): object | null;
}

export function toLive(owner: Shape, property: Property, json: Json, holder: Holder): unknown {
  const { element } = property;
  if (!element) return json === null ? null : toLiveElement(property, json, holder);
  const elements = Array.isArray(json) ? json : [];
  const values = elements.map((value) => toLiveElement(element, value, holder));
  const list = new Proxy(values, new LiveList(owner, element, holder));
  return property.kind === 'link' ? withoutDeleted(list, values) : list;
}

const linkLists = new WeakMap<object, unknown[]>();

/** A deleted record leaves the lists that held it, also those that somebody has read already. */
export function withoutDeleted(list: object, values = linkLists.get(list) ?? []): object {
  linkLists.set(list, values);
  const isPresent = (value: unknown) => typeof value === 'object' && value !== null && rowOf(value)?.isValid === true;
  if (!values.every(isPresent)) values.splice(0, values.length, ...values.filter(isPresent));
  return list;
}

function toLiveElement(property: Property, json: Json, holder: Holder): unknown {
  const { kind, target } = property;
  if (json === null) return null;
  if (kind === 'date') return typeof json === 'number' ? new Date(json) : null;
  if (kind === 'mixed') return fromMixed(json);
  if (kind === 'link') return target && typeof json === 'string' ? holder.linked(target, json) : null;
  if (kind !== 'embedded' || !target) return json;
  const stored = json as { [name: string]: Json };
  const values: Record<string, unknown> = {};
  for (const inner of target.properties) {
    values[inner.name] = toLive(target, inner, stored[inner.name] ?? null, holder);
  }
  const handler = new LiveObject(target, holder);
  const object = new Proxy(values, handler);
  handlers.set(object, handler);
  return object;
}

const handlers = new WeakMap<object, LiveObject>();

class LiveObject implements ProxyHandler<Record<string, unknown>> {
  constructor(
    readonly shape: Shape,
    readonly holder: Holder,
  ) {}

  set(values: Record<string, unknown>, name: string | symbol, value: unknown, receiver: unknown): boolean {
    const property = typeof name === 'string' ? this.shape.byName.get(name) : undefined;
    // Not ours: an accessor that the caller defined, or a note of its own.
    if (!property) return Reflect.set(values, name, value, receiver);
    this.holder.beforeChange();
    values[property.name] = adopt(this.shape, property, value, this.holder);
    return true;
  }

  deleteProperty(values: Record<string, unknown>, name: string | symbol): boolean {
    const isStored = typeof name === 'string' && this.shape.byName.has(name);
    return isStored ? this.set(values, name, null, values) : Reflect.deleteProperty(values, name);
  }
}

class LiveList implements ProxyHandler<unknown[]> {
  constructor(
    private readonly owner: Shape,
    private readonly element: Property,
    private readonly holder: Holder,
  ) {}

  set(values: unknown[], name: string | symbol, value: unknown): boolean {
    this.holder.beforeChange();
    const isElement = typeof name === 'string' && /^\d+$/.test(name);
    return Reflect.set(values, name, isElement ? adopt(this.owner, this.element, value, this.holder) : value);
  }

  deleteProperty(values: unknown[], name: string | symbol): boolean {
    this.holder.beforeChange();
    return Reflect.deleteProperty(values, name);
  }
}

/** Checks a value and makes it part of the tree; what the caller keeps stays the caller's. */
function adopt(owner: Shape, property: Property, value: unknown, holder: Holder): unknown {
  // An element that only moves, as in a sort, stays the object that somebody may hold.
  const handler = typeof value === 'object' && value !== null ? handlers.get(value) : undefined;
  if (handler?.holder === holder && handler.shape === property.target && !property.isList) return value;
  return toLive(owner, property, toJson(owner, property, value, holder.keyOf), holder);
}
