import Svg, { Circle, Path } from 'react-native-svg';

export const PIN_SIZE = { width: 32, height: 42 };

/** The pin that phones bring along. */
export function Pin({ color = '#e53935' }: { readonly color?: string }) {
  return (
    <Svg {...PIN_SIZE} viewBox="0 0 32 42">
      <Path
        d="M16 1a15 15 0 0 0-15 15c0 10 11 15 15 25 4-10 15-15 15-25A15 15 0 0 0 16 1z"
        fill={color}
        stroke="#ffffff"
        strokeWidth={2}
      />
      <Circle cx={16} cy={16} r={5.5} fill="#ffffff" />
    </Svg>
  );
}
