/**
 * All that fingers do in the editor is one gesture: they hold points of the picture, or a handle of the frame.
 * Whenever a finger comes or goes, it begins anew from where things are, so nothing ever jumps.
 */
import { useMemo } from 'react';
import { Gesture, type GestureTouchEvent } from 'react-native-gesture-handler';
import { type SharedValue, useSharedValue } from 'react-native-reanimated';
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
  turnPoint,
} from '../geometry/scene';
import type { MovingScene } from './useScene';

interface EditorTouch {
  readonly scene: MovingScene;
  readonly picture: Size;
  /** In whose middle the scene lies, `quarters` turned. */
  readonly room: Size & { readonly middle: Point };
  readonly quarters: number;
  readonly reach: Reach;
  readonly handles: readonly Handle[];
  readonly isFree: boolean;
  readonly isTouched: SharedValue<boolean>;
}

interface Hold {
  readonly scene: Scene;
  readonly fingers: readonly Point[];
  readonly handle?: Handle;
}

export function useEditorTouch(touch: EditorTouch) {
  const { scene, picture, room, quarters, reach, handles, isFree, isTouched } = touch;
  const hold = useSharedValue<Hold | null>(null);
  const gesture = useMemo(() => {
    const { middle } = room;
    const placesOf = (touches: GestureTouchEvent['allTouches']): Point[] => {
      'worklet';
      return [...touches]
        .sort((one, other) => one.id - other.id)
        .map(({ x, y }) => turnPoint({ x: x - middle.x, y: y - middle.y }, -quarters));
    };
    const area = quarters % 2 === 0 ? room : { width: room.height, height: room.width };
    return Gesture.Manual()
      .onTouchesDown(({ allTouches }, manager) => {
        const now = scene.now();
        const fingers = placesOf(allTouches);
        const [first] = fingers;
        if (fingers.length === 1 && first) {
          manager.activate();
          isTouched.value = true;
          scene.put(now);
        }
        const handle = hold.value ? hold.value.handle : first && findHandle(now, handles, first);
        // Further fingers don't disturb the one that pulls.
        if (!hold.value || !handle) hold.value = { scene: now, fingers, handle };
      })
      .onTouchesMove(({ allTouches }) => {
        const held = hold.value;
        const [from] = held?.fingers ?? [];
        const fingers = placesOf(allTouches);
        const [to] = fingers;
        if (!held || !from || !to) return;
        const by = { x: to.x - from.x, y: to.y - from.y };
        scene.put(
          held.handle
            ? pullFrame(held.scene, held.handle, by, area, isFree, picture)
            : followFingers(held.scene, held.fingers, fingers, reach),
        );
      })
      .onTouchesUp(({ allTouches, changedTouches }, manager) => {
        const left = allTouches.filter(({ id }) => !changedTouches.some((gone) => gone.id === id));
        if (left.length === 0) manager.end();
        else if (!hold.value?.handle) hold.value = { scene: scene.now(), fingers: placesOf(left) };
      })
      .onFinalize(() => {
        if (!hold.value) return;
        hold.value = null;
        isTouched.value = false;
        scene.moveTo(settle(scene.now(), picture, area));
      });
  }, [scene, picture, room, quarters, reach, handles, isFree, isTouched, hold]);
  return { gesture, hold };
}

export type HeldByFingers = ReturnType<typeof useEditorTouch>['hold'];
