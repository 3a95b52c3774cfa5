/** Chosen options of which each is a record of its own, with the choices made in the option's form. */
import { isObject, type PlainObject } from '@/core/util/objects';
import { isSameValue } from '@/core/util/sameValue';
import type { DynamicOption } from '@/forms/inputs/kit/inputConfigs';

export interface Instance {
  readonly id: string;
  readonly option: unknown;
  readonly config?: PlainObject;
}

export const instancesOf = (value: unknown): readonly Instance[] =>
  (Array.isArray(value) ? value : []).filter(
    (entry): entry is Instance => isObject(entry) && typeof entry.id === 'string',
  );

/** Equal for choices that are equal, in whatever order they were made. A form also names what has no choice. */
export const configKeyOf = (config: PlainObject = {}): string =>
  JSON.stringify(
    Object.entries(config)
      .filter(([, choice]) => choice !== undefined)
      .sort(([one], [other]) => (one < other ? -1 : 1)),
  );

/** The smaller of two limits of which either may be missing. */
export function resolvePerOptionCap(one?: number, other?: number): number | undefined {
  const caps = [one, other].filter((cap) => typeof cap === 'number');
  return caps.length > 0 ? Math.min(...caps) : undefined;
}

/** Leaves out what is no longer in stock. */
export function clampRecoveryToStock(
  instances: readonly Instance[],
  options: readonly DynamicOption[],
  listCap?: number,
): readonly Instance[] {
  const kept: Instance[] = [];
  for (const instance of instances) {
    const option = options.find(({ value }) => isSameValue(value, instance.option));
    const cap = resolvePerOptionCap(listCap, option?.maxQuantity) ?? Number.POSITIVE_INFINITY;
    if (kept.filter((other) => isSameValue(other.option, instance.option)).length < cap) kept.push(instance);
  }
  return kept;
}

export const isInGroupOf =
  (instance: Instance) =>
  (other: Instance): boolean =>
    isSameValue(other.option, instance.option) && configKeyOf(other.config) === configKeyOf(instance.config);

/** Equal instances together, in the order of the first of each. */
export function groupsOf(instances: readonly Instance[]): ReadonlyArray<readonly [Instance, ...Instance[]]> {
  const groups = new Map<string, [Instance, ...Instance[]]>();
  for (const instance of instances) {
    const key = configKeyOf(instance.config);
    const group = groups.get(key);
    if (group) group.push(instance);
    else groups.set(key, [instance]);
  }
  return [...groups.values()];
}

/** Puts others in the place of a group: the first keep its ids and places, further ones come last. */
export function replaceGroup(
  instances: readonly Instance[],
  group: Instance,
  replacements: readonly Instance[],
): readonly Instance[] {
  const rest = [...replacements];
  const isMember = isInGroupOf(group);
  const kept = instances.flatMap((instance) => {
    if (!isMember(instance)) return [instance];
    const next = rest.shift();
    return next ? [{ ...next, id: instance.id }] : [];
  });
  return [...kept, ...rest];
}
