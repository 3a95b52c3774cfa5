/**
 * The bottom-sheet library as component tests see it: the real one moves its sheets with code for
 * the UI thread, which cannot run there. A sheet is laid out, then moves, then rests, and says of
 * it what the real one says.
 */
import {
  type ComponentType,
  createContext,
  type ReactNode,
  type Ref,
  useContext,
  useEffect,
  useImperativeHandle,
  useMemo,
  useRef,
} from 'react';
import { FlatList, ScrollView, View } from 'react-native';

const LAYOUT_MS = 50;
export const MOVEMENT_MS = 300;

interface SheetProps {
  readonly ref?: Ref<{ forceClose: () => void; snapToIndex: (index: number) => void; snapToPosition: () => void }>;
  readonly children?: ReactNode;
  readonly handleComponent?: ComponentType | null;
  readonly footerComponent?: ComponentType;
  readonly onAnimate?: (from: number, to: number) => void;
  readonly onChange?: (index: number) => void;
  readonly onClose?: () => void;
}

const Movements = createContext({ expand: () => undefined, close: () => undefined as unknown });
export const useBottomSheet = () => useContext(Movements);

export default function BottomSheet({
  ref,
  children,
  handleComponent: Handle,
  footerComponent: Footer,
  ...reports
}: SheetProps) {
  const sheet = useRef({ index: -1, isLaidOut: false, timer: setTimeout(() => undefined) });
  const latest = useRef(reports);
  useEffect(() => {
    latest.current = reports;
  });

  const move = useRef((to: number) => {
    const { current } = sheet;
    clearTimeout(current.timer);
    latest.current.onAnimate?.(current.index, to);
    current.timer = setTimeout(() => {
      const isNews = current.index !== to;
      current.index = to;
      if (isNews) latest.current.onChange?.(to);
      if (to === -1) latest.current.onClose?.();
    }, MOVEMENT_MS);
  }).current;

  useEffect(() => {
    const { current } = sheet;
    current.timer = setTimeout(() => {
      current.isLaidOut = true;
      move(0);
    }, LAYOUT_MS);
    return () => clearTimeout(current.timer);
  }, [move]);

  useImperativeHandle(
    ref,
    () => ({
      forceClose: () => sheet.current.isLaidOut && move(-1),
      snapToIndex: (index: number) => sheet.current.isLaidOut && move(index),
      snapToPosition: () => undefined,
    }),
    [move],
  );
  const movements = useMemo(() => ({ expand: () => undefined, close: () => move(-1) }), [move]);
  return (
    <Movements value={movements}>
      <View testID="bottom-sheet">
        {Handle ? <Handle /> : null}
        {children}
        {Footer ? <Footer /> : null}
      </View>
    </Movements>
  );
}

export const useBottomSheetInternal = () => ({ animatedKeyboardState: { set: () => undefined } });

export {
  FlatList as BottomSheetFlatList,
  ScrollView as BottomSheetScrollView,
  View as BottomSheetBackdrop,
  View as BottomSheetFooter,
  View as BottomSheetHandle,
  View as BottomSheetView,
};
