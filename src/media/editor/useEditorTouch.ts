/**
 * All that fingers do in the editor is one gesture: they hold points of the picture, or handles of the frame.
 * Whenever a finger comes or goes, it begins anew from where things are, so nothing ever jumps.
 */
import { useMemo } from 'react';
import { Gesture, type GestureTouchEvent } from 'react-native-gesture-handler';
import { type SharedValue, useSharedValue } from 'react-native-reanimated';
import { PerformanceType } from '@/core/device/performance';
import { useAppSelector } from '@/data/store/store';
import {
  findHandle,
  followFingers,
  type Handle,
  type Point,
  pullFrame,
  type Reach,
  type Scene,
  type Size,
  settle,
  turnBy,
} from '../geometry/scene';
import type { MovingScene } from './useScene';

/** Slow phones lay out the frame less often than a finger moves. */
const BETWEEN_PULLS_MS: Readonly<Record<PerformanceType, number>> = {
  [PerformanceType.HIGH]: 0,
  [PerformanceType.MID]: 30,
  [PerformanceType.LOW]: 100,
};

interface EditorTouch {
  readonly scene: MovingScene;
  readonly picture: Size;
  /** In whose middle the scene lies. */
  readonly room: Size & { readonly middle: Point };
  readonly reach: Reach;
  readonly handles: readonly Handle[];
  readonly isFree: boolean;
  readonly isTouched: SharedValue<boolean>;
}

interface Finger extends Point {
  readonly id: number;
  readonly handle?: Handle;
}

interface Hold {
  readonly scene: Scene;
  readonly fingers: readonly Finger[];
  /** The first finger came down on a handle. Then those beside the handles do nothing. */
  readonly isPulling: boolean;
}

export function useEditorTouch(touch: EditorTouch) {
  const { scene, picture, room, reach, handles, isFree, isTouched } = touch;
  const pause = BETWEEN_PULLS_MS[useAppSelector(({ device }) => device.performanceLevel)];
  const hold = useSharedValue<Hold | null>(null);
  const pulledAt = useSharedValue(0);
  /** Somebody who reaches for a picture that still turns wants it to end askew as little as anybody. */
  const unturned = useSharedValue(0);
  const gesture = useMemo(() => {
    const { middle } = room;
    const placesOf = (touches: GestureTouchEvent['allTouches']): Finger[] => {
      'worklet';
      return [...touches]
        .sort((one, other) => one.id - other.id)
        .map(({ id, x, y }) => ({ id, x: x - middle.x, y: y - middle.y }));
    };
    const follow = ({ scene: from, fingers, isPulling }: Hold, places: readonly Finger[]): Scene => {
      'worklet';
      if (!isPulling) return followFingers(from, fingers, places, reach);
      let pulled = from;
      for (const { id, handle, x, y } of fingers) {
        const place = places.find((finger) => finger.id === id);
        if (!handle || !place) continue;
        pulled = pullFrame(pulled, handle, { x: place.x - x, y: place.y - y }, room, isFree, picture);
      }
      return pulled;
    };
    return Gesture.Manual()
      .onTouchesDown(({ allTouches }, manager) => {
        const now = scene.now();
        const before = hold.value;
        if (!before) {
          manager.activate();
          isTouched.value = true;
          unturned.value = scene.rest.value.rotation - now.rotation;
          scene.put(now);
        }
        const held = before ? before.fingers : [];
        const isHeld = (handle: Handle) => held.some((finger) => finger.handle === handle);
        const fingers = placesOf(allTouches).map((finger) => {
          const known = held.find(({ id }) => id === finger.id);
          const handle = known
            ? known.handle
            : findHandle(
                now,
                handles.filter((free) => !isHeld(free)),
                finger,
              );
          return { ...finger, handle };
        });
        const isPulling = before ? before.isPulling : fingers[0]?.handle !== undefined;
        hold.value = { scene: now, fingers, isPulling };
      })
      .onTouchesMove(({ allTouches }) => {
        const held = hold.value;
        if (!held) return;
        const now = Date.now();
        if (held.isPulling && Math.abs(now - pulledAt.value) < pause) return;
        pulledAt.value = now;
        scene.put(follow(held, placesOf(allTouches)));
      })
      .onTouchesUp(({ allTouches, changedTouches }, manager) => {
        const held = hold.value;
        if (!held) return;
        const staying = allTouches.filter(({ id }) => !changedTouches.some((gone) => gone.id === id));
        // Also the way since the last move that was followed.
        const now = held.isPulling ? follow(held, placesOf([...staying, ...changedTouches])) : scene.now();
        scene.put(now);
        const left = placesOf(staying);
        const fingers = left.map((finger) => ({
          ...finger,
          handle: held.fingers.find(({ id }) => id === finger.id)?.handle,
        }));
        hold.value = { ...held, scene: now, fingers };
        if (left.length === 0) manager.end();
      })
      .onFinalize(() => {
        if (!hold.value) return;
        hold.value = null;
        isTouched.value = false;
        scene.moveTo(settle(turnBy(scene.now(), unturned.value), picture, room));
      });
  }, [scene, picture, room, reach, handles, isFree, isTouched, hold, pause, pulledAt, unturned]);
  return { gesture, hold };
}

export type HeldByFingers = ReturnType<typeof useEditorTouch>['hold'];
