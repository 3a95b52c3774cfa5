import { useEffect, useRef, useState } from 'react';
import type { NativeScrollEvent, NativeSyntheticEvent } from 'react-native';
import { useEvent } from 'react-native-reanimated';
import { ScrollGestures } from './gestures';
import type { UseAnimatedScrollHandler } from './types';

type SystemScroll = NativeSyntheticEvent<NativeScrollEvent>;

const EVENTS = ['onScroll', 'onTouchStart', 'onTouchEnd', 'onTouchCancel', 'onWheel'];

export const useAnimatedScrollHandler: UseAnimatedScrollHandler = (handlers) => {
  const latest = useRef(handlers);
  useEffect(() => {
    latest.current = handlers;
  });
  const [gestures] = useState(() => new ScrollGestures((what, event) => latest.current[what]?.(event)));
  useEffect(() => gestures.stop, [gestures]);

  return useEvent<SystemScroll, Record<string, unknown>>((event) => {
    if (event.eventName === 'onScroll') gestures.scroll(event);
    else if (event.eventName === 'onWheel') gestures.turnWheel();
    else if (event.eventName === 'onTouchStart') gestures.touch();
    else gestures.letGo();
  }, EVENTS);
};
