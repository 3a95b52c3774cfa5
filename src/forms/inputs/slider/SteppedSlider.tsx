/**
 * A slider that rests only on its steps. A touch anywhere on the track moves it there; arrow keys and
 * screen readers move it step by step. It stands where its owner says, but for the time of a touch.
 */
import { useRef, useState } from 'react';
import { type GestureResponderEvent, StyleSheet, View } from 'react-native';
import { stepControl } from '@/shared/ui/controls/steps';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

interface SteppedSliderProps {
  /** The names of the steps. */
  readonly steps: readonly string[];
  readonly step: number;
  /** Told where it rests, also when it stood there already: nobody may have chosen that step yet. */
  readonly onRest: (step: number) => void;
  readonly disabled: boolean;
  readonly name?: string;
  readonly colors: { readonly thumb: string; readonly before: string; readonly after: string };
}

const THUMB = 26;
const LINE = 4;
const HEIGHT = 35;
const MARK = 8;

export function SteppedSlider({ steps, step, onRest, disabled, name, colors }: SteppedSliderProps) {
  const { colors: theme } = useTheme();
  const [dragged, setDragged] = useState<number | null>(null);
  const width = useRef(0);
  /** The finger's place on the screen against its place on the track. */
  const origin = useRef(0);
  const last = Math.max(steps.length - 1, 0);
  const isWithin = (position: number): number => Math.min(Math.max(position, 0), last);
  const at = dragged ?? step;
  const share = (place: number): `${number}%` => `${last > 0 ? (place / last) * 100 : 0}%`;

  const positionOf = ({ nativeEvent }: GestureResponderEvent): number =>
    isWithin(width.current > 0 ? ((nativeEvent.pageX - origin.current) / width.current) * last : step);
  const moveTo = (position: number) => {
    if (!disabled) onRest(isWithin(Math.round(position)));
  };
  return (
    <View
      {...stepControl({ step, last, name, text: steps[step], disabled, moveTo })}
      pointerEvents="box-only"
      onLayout={({ nativeEvent }) => {
        width.current = nativeEvent.layout.width;
      }}
      onStartShouldSetResponder={() => !disabled}
      onResponderTerminationRequest={() => false}
      onResponderGrant={(event) => {
        origin.current = event.nativeEvent.pageX - event.nativeEvent.locationX;
        setDragged(positionOf(event));
      }}
      onResponderMove={(event) => setDragged(positionOf(event))}
      onResponderRelease={(event) => {
        setDragged(null);
        moveTo(positionOf(event));
      }}
      onResponderTerminate={() => setDragged(null)}
      style={styles.track}
    >
      <View style={[styles.line, { backgroundColor: colors.after }]} />
      <View style={[styles.line, { backgroundColor: colors.before, width: share(at) }]} />
      {steps.map((_, index) => (
        <View
          key={share(index)}
          style={[styles.mark, { left: share(index), backgroundColor: index <= at ? colors.before : colors.after }]}
        />
      ))}
      <View
        style={[
          styles.thumb,
          { left: share(at), backgroundColor: colors.thumb, borderColor: theme.background.elevated },
        ]}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  track: { height: HEIGHT, justifyContent: 'center' },
  line: { position: 'absolute', left: 0, width: '100%', height: LINE, borderRadius: LINE },
  mark: { position: 'absolute', width: MARK, height: MARK, marginLeft: -MARK / 2, borderRadius: MARK },
  thumb: {
    position: 'absolute',
    width: THUMB,
    height: THUMB,
    marginLeft: -THUMB / 2,
    borderRadius: THUMB,
    borderWidth: 3,
  },
});
