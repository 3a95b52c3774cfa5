/**
 * What a document or a list is made of, as far as it is changed and sent by itself: the members of an object, the
 * things in a list by their ids, or something deeper by the steps that lead to it.
 */
import { isObject, parseJson } from '@/core/util/objects';
import type { Row } from './rows';

/** The name of a member, or what a thing in a list is known by. */
export type Step = string | Row;

/** The name of what lies deeper. It says by itself where that is: servers know nothing of the document. */
export const pathTo = (...steps: readonly Step[]): string => JSON.stringify(steps);

function stepsTo(name: string): Step[] {
  const steps = name.startsWith('["') ? parseJson(name) : undefined;
  return Array.isArray(steps) ? steps : [name];
}

const isMeant = (step: Row) => (thing: unknown) =>
  isObject(thing) && Object.entries(step).every(([name, value]) => thing[name] === value);

function valueAt(value: unknown, [step, ...deeper]: readonly Step[]): unknown {
  if (step === undefined) return value;
  if (Array.isArray(value)) return valueAt(value.find(isMeant(isObject(step) ? step : { id: step })), deeper);
  return isObject(value) && !isObject(step) ? valueAt(value[step], deeper) : undefined;
}

/** A copy with the value there, or without it where there is none. What it stands in is made if it lacks. */
function withValueAt(owner: unknown, [step = '', ...deeper]: readonly Step[], value: unknown): Row | unknown[] {
  const next = (known: unknown): unknown => (deeper.length > 0 ? withValueAt(known, deeper, value) : value);
  if (isObject(step)) {
    const things: unknown[] = Array.isArray(owner) ? owner : [];
    const known = things.find(isMeant(step));
    const changed = next(known ?? step);
    const others = things.map((thing) => (thing === known ? changed : thing));
    return (known ? others : [...things, changed]).filter((thing) => thing !== undefined);
  }
  const members = Object.entries({ ...(isObject(owner) && owner), [step]: next(isObject(owner) && owner[step]) });
  return Object.fromEntries(members.filter(([, member]) => member !== undefined));
}

export const memberOf = (value: unknown, name: string): unknown => valueAt(value, stepsTo(name));

/** The object with some of its members as the other one has them, or without those that it lacks. */
export const withMembers = (members: unknown, other: unknown, names: readonly string[]): Row =>
  names.reduce<Row>(
    (all, name) => withValueAt(all, stepsTo(name), memberOf(other, name)) as Row,
    isObject(members) ? members : {},
  );

/** The things in a list that can be told apart by the field. Null where it isn't so. */
export function thingsBy(field: string, list: unknown): Row[] | null {
  if (!Array.isArray(list)) return null;
  const known = new Set(list.map((thing) => isObject(thing) && typeof thing[field] === 'string' && thing[field]));
  return known.size === list.length && !known.has(false) ? list : null;
}

/** The members of an object, and in place of one that is a list each thing in it. */
export function partsOfList(owner: Row, name: string, field: string): Row {
  const { [name]: list, ...others } = owner;
  const things = thingsBy(field, list);
  if (!things) return owner;
  return { ...others, ...Object.fromEntries(things.map((thing) => [pathTo(name, { [field]: thing[field] }), thing])) };
}
