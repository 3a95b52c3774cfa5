/**
 * How a wheel turns and comes to rest.
 *
 * Nothing tells on every platform when a list has come to rest, so the wheel watches for a pause
 * in its scrolling while no finger holds it.
 */
import { useCallback, useEffect, useLayoutEffect, useRef, useState } from 'react';
import type { NativeScrollEvent, NativeSyntheticEvent, ScrollView } from 'react-native';
import { feel } from '@/core/events/feel';

/** The height of an item. */
export const ROW = 36;
const REST_MS = 120;

export interface WheelChoice<Value> {
  readonly items: ReadonlyArray<{ readonly value: Value }>;
  readonly value: Value;
  /** The wheel rests on another item. */
  readonly onChange: (value: Value) => void;
  readonly onSpinningChange?: (isSpinning: boolean) => void;
  readonly disabled?: boolean;
}

type Timer = ReturnType<typeof setTimeout> | undefined;

export function useWheel<Value>({ items, value, onChange, onSpinningChange, disabled }: WheelChoice<Value>) {
  const list = useRef<ScrollView>(null);
  const chosen = Math.max(
    items.findIndex((item) => item.value === value),
    0,
  );
  /** The item that is under the band, also while the wheel turns. */
  const [under, setUnder] = useState(chosen);
  const turn = useRef({ offset: chosen * ROW, isHeld: false, isSpinning: false, timer: undefined as Timer });
  const latest = useRef({ items, chosen, disabled, onChange, onSpinningChange });
  useLayoutEffect(() => {
    latest.current = { items, chosen, disabled, onChange, onSpinningChange };
  });
  useEffect(() => () => clearTimeout(turn.current.timer), []);

  const placeAt = useCallback((index: number, animated: boolean) => {
    list.current?.scrollTo({ y: index * ROW, animated });
  }, []);

  /** Stands where the owner says, unless it is just being turned. */
  const follow = useCallback(() => {
    const at = latest.current.chosen;
    if (turn.current.isSpinning) return;
    setUnder(at);
    turn.current.offset = at * ROW;
    placeAt(at, false);
  }, [placeAt]);
  // Other items move what is chosen, too.
  useEffect(() => {
    if (chosen < items.length) follow();
  }, [follow, chosen, items]);

  const rest = useCallback(() => {
    const { current } = turn;
    if (current.isHeld) return;
    const { items: all, chosen: before, ...owner } = latest.current;
    const index = Math.min(Math.max(Math.round(current.offset / ROW), 0), all.length - 1);
    if (Math.abs(current.offset - index * ROW) > 1) {
      placeAt(index, true);
      // Where the list can't be moved any further, this is its rest all the same.
      current.offset = index * ROW;
      current.timer = setTimeout(rest, 2 * REST_MS);
      return;
    }
    current.isSpinning = false;
    owner.onSpinningChange?.(false);
    const item = all[index];
    if (!item || index === before) return;
    owner.onChange(item.value);
    // Back to what the owner made of it, which may be what it was.
    current.timer = setTimeout(follow, REST_MS);
  }, [placeAt, follow]);

  const scroll = ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) => {
    const { current } = turn;
    const { y } = nativeEvent.contentOffset;
    // Its own placing is no turning.
    if (!current.isSpinning && Math.abs(y - current.offset) <= 1) return;
    current.offset = y;
    if (!current.isSpinning) {
      current.isSpinning = true;
      onSpinningChange?.(true);
    }
    const index = Math.min(Math.max(Math.round(y / ROW), 0), items.length - 1);
    if (index !== under) {
      setUnder(index);
      feel();
    }
    clearTimeout(current.timer);
    current.timer = setTimeout(rest, REST_MS);
  };
  const hold = (isHeld: boolean) => () => {
    const { current } = turn;
    current.isHeld = isHeld;
    if (isHeld || !current.isSpinning) return;
    clearTimeout(current.timer);
    current.timer = setTimeout(rest, REST_MS);
  };

  const choose = useCallback((index: number) => {
    const { items: all, chosen: before, ...owner } = latest.current;
    const next = Math.min(Math.max(index, 0), all.length - 1);
    const item = all[next];
    if (item && next !== before && !owner.disabled) owner.onChange(item.value);
  }, []);
  return { list, chosen, under, choose, follow, scroll, hold };
}
