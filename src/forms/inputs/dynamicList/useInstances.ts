/**
 * Adds, changes and removes instances. An option with a form of its own is configured first, one at
 * a time; the answer goes into the list as it is by then.
 */
import { useLayoutEffect, useRef, useState } from 'react';
import { feel } from '@/core/events/feel';
import { logger } from '@/core/log/logger';
import { generateId } from '@/core/util/ids';
import type { PlainObject } from '@/core/util/objects';
import { isSameValue } from '@/core/util/sameValue';
import type { DynamicListConfig, DynamicOption, NestedRequest } from '@/forms/inputs/kit/inputConfigs';
import type { Prepared } from '@/forms/inputs/options/useOptions';
import {
  clampRecoveryToStock,
  type Instance,
  instancesOf,
  isInGroupOf,
  replaceGroup,
  resolvePerOptionCap,
} from './instances';

const log = logger('DynamicListInput');

export type ListOption = Prepared<DynamicOption>;

export const isConfigurable = ({ nested }: DynamicOption): boolean => (nested?.fields?.length ?? 0) > 0;

const keyOf = ({ value }: DynamicOption): string => JSON.stringify(value);

interface InstancesOptions {
  readonly value: unknown;
  readonly onChange?: (value: unknown) => void;
  readonly config: DynamicListConfig;
  readonly maxLength?: number;
  readonly isLocked: boolean;
}

type Room = Pick<NestedRequest, 'multiInstanceConfig' | 'existingConfig' | 'isEditMode'>;

export function useInstances({ value, onChange, config, maxLength, isLocked }: InstancesOptions) {
  const { unique = true, maxPerOption, onConfigureNested } = config;
  const instances = instancesOf(value);
  const latest = useRef({ instances, onChange });
  useLayoutEffect(() => {
    latest.current = { instances, onChange };
  });
  const isConfiguring = useRef(false);
  /** Whoever adds one more mostly wants it like the last one. */
  const lastConfigs = useRef(new Map<string, PlainObject>());
  const [pending, setPending] = useState(() =>
    clampRecoveryToStock(instancesOf(config.recoveryInstances), config.options ?? [], maxPerOption),
  );

  const own = (option: DynamicOption) => instances.filter((instance) => isSameValue(instance.option, option.value));
  const isFull = maxLength !== undefined && instances.length >= maxLength;
  const capOf = (option: DynamicOption) => resolvePerOptionCap(maxPerOption, option.maxQuantity);
  const canAdd = (option: DynamicOption): boolean => {
    const count = own(option).length;
    return !isFull && !(unique && count > 0) && count < (capOf(option) ?? Number.POSITIVE_INFINITY);
  };
  /** How many more there may be, with `returned` ones given back first. */
  const roomFor = (option: DynamicOption, returned = 0): number | undefined => {
    const cap = capOf(option);
    return resolvePerOptionCap(
      maxLength === undefined ? undefined : maxLength - instances.length + returned,
      cap === undefined ? undefined : cap - own(option).length + returned,
    );
  };
  const isSeveral = (room?: number): room is number => !unique && room !== undefined && room > 1;

  const report = (next: readonly Instance[]) => latest.current.onChange?.(next);
  /** In a full list that takes one, the choice moves. */
  const append = (added: readonly Instance[]) => report(isFull ? added : [...latest.current.instances, ...added]);

  /** Null when nothing was configured. */
  const configure = async (option: ListOption, room: Room): Promise<readonly Instance[] | null> => {
    if (!option.nested || !onConfigureNested || isConfiguring.current) return null;
    isConfiguring.current = true;
    try {
      const { value: sku, label: title, image: imageUrl, nested } = option;
      const answer = await onConfigureNested({ sku, title, imageUrl, nested, ...room });
      return (
        answer?.map(({ id, formValues }) => ({ id: id || generateId(), option: option.value, config: formValues })) ??
        null
      );
    } catch (cause) {
      log.error(room.isEditMode ? 'Edit instance error' : 'Configure nested error', undefined, cause);
      return null;
    } finally {
      isConfiguring.current = false;
    }
  };

  const remember = (option: ListOption, [first]: readonly Instance[]): void => {
    if (first?.config) lastConfigs.current.set(keyOf(option), first.config);
  };

  const add = async (option: ListOption): Promise<void> => {
    if (isLocked || (isFull && maxLength !== 1)) return;
    feel();
    if (!isConfigurable(option) || !onConfigureNested) {
      const count = own(option).length;
      const one = { id: generateId(), option: option.value };
      if (canAdd(option) || (maxLength === 1 && count === 0)) append([one]);
      return;
    }
    if (unique && own(option).length > 0) return;
    const room = roomFor(option);
    const multiInstanceConfig = isSeveral(room) ? { min: 1, max: room, default: 1 } : undefined;
    const existingConfig = lastConfigs.current.get(keyOf(option));
    const added = await configure(option, { existingConfig, multiInstanceConfig });
    if (!added?.length) return;
    remember(option, added);
    append(added);
  };

  const edit = async (option: ListOption, instance: Instance): Promise<void> => {
    if (isLocked) return;
    const size = instances.filter(isInGroupOf(instance)).length;
    const room = roomFor(option, size);
    const multiInstanceConfig = isSeveral(room) ? { min: 0, max: room, default: size } : { min: 0, max: 1, default: 1 };
    const changed = await configure(option, { existingConfig: instance.config, isEditMode: true, multiInstanceConfig });
    if (!changed) return;
    remember(option, changed);
    report(replaceGroup(latest.current.instances, instance, changed));
  };

  const restore = async (option: ListOption, instance: Instance): Promise<void> => {
    if (isLocked || !canAdd(option)) return;
    const size = pending.filter(isInGroupOf(instance)).length;
    const room = roomFor(option);
    const multiInstanceConfig = isSeveral(room) ? { min: 0, max: room, default: Math.min(size, room) } : undefined;
    const restored = await configure(option, {
      existingConfig: instance.config,
      isEditMode: true,
      multiInstanceConfig,
    });
    if (!restored) return;
    if (restored.length > 0) append(restored);
    setPending((all) => all.filter((other) => !isInGroupOf(instance)(other)));
  };

  /** Takes the last one of an option away. */
  const removeLast = (option: DynamicOption): void => {
    const last = own(option).at(-1);
    if (isLocked || !last) return;
    feel();
    report(instances.filter(({ id }) => id !== last.id));
  };
  const removeGroup = (instance: Instance): void => {
    if (isLocked) return;
    feel('impactMedium');
    report(instances.filter((other) => !isInGroupOf(instance)(other)));
  };
  const dropPending = (instance: Instance): void => {
    if (isLocked) return;
    feel('impactMedium');
    setPending((all) => all.filter(({ id }) => id !== instance.id));
  };
  return { instances, pending, own, canAdd, add, edit, restore, removeLast, removeGroup, dropPending };
}
