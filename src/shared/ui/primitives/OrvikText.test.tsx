import { fireEvent, screen } from '@testing-library/react-native';
import { PixelRatio, StyleSheet, type TextStyle } from 'react-native';
import { draw } from '@/shared/ui/testing/draw';
import { FONT_SIZE } from '@/shared/ui/theme/tokens';
import { OrvikText, type OrvikTextProps } from './OrvikText';

function drawnStyle(props: OrvikTextProps, fontScale = 1): TextStyle {
  jest.spyOn(PixelRatio, 'getFontScale').mockReturnValue(fontScale);
  draw(<OrvikText {...props} testID="text" />, { mode: 'dark' });
  return StyleSheet.flatten(screen.getByTestId('text').props.style);
}

afterEach(() => jest.restoreAllMocks());

it.each<[string, OrvikTextProps, number, TextStyle]>([
  ['defaults', {}, 1, { fontSize: FONT_SIZE.body1, color: 'rgba(255, 255, 255, 0.9)', fontWeight: undefined }],
  ['a heading is bold', { size: 'heading2' }, 1, { fontSize: FONT_SIZE.heading2, fontWeight: 'bold' }],
  ['unless told otherwise', { size: 'heading2', weight: 'normal' }, 1, { fontWeight: 'normal' }],
  ['a number is not', { size: 30 }, 1, { fontSize: 30, fontWeight: undefined }],
  [
    'style wins',
    { color: 'brand', size: 'tip1', style: { color: 'red', fontSize: 20 } },
    1.5,
    { color: 'red', fontSize: 24 },
  ],
  ['small scale', { size: 10 }, 0.5, { fontSize: 8 }],
  ['wider bounds', { size: 10, minimumFontScale: 0.4 }, 0.5, { fontSize: 5 }],
  ['no scaling', { size: 10, allowFontScaling: false }, 1.5, { fontSize: 10 }],
  ['nested takes over', { nested: true }, 1, { fontSize: undefined, color: undefined, fontFamily: undefined }],
])('%s', (_, props, fontScale, expected) => {
  const style = drawnStyle(props, fontScale);
  expect({ ...style }).toMatchObject(
    Object.fromEntries(Object.entries(expected).filter(([, value]) => value !== undefined)),
  );
  for (const [key, value] of Object.entries(expected)) {
    if (value === undefined) expect(style).not.toHaveProperty(key);
  }
});

it.each([
  { line: { height: 21 }, size: 16, why: 'drawn smaller than the least size' },
  { line: { height: 22 }, size: 20, why: 'drawn large enough' },
  { line: { height: 24, capHeight: 8 }, style: { lineHeight: 24 }, size: 16, why: 'smaller, in lines of one height' },
  { line: { height: 24, capHeight: 12 }, style: { lineHeight: 24 }, size: 20, why: 'large enough in such lines' },
])('a fitted text is $size when its line is $line: $why', ({ line, style, size }) => {
  drawnStyle({ size: 20, numberOfLines: 1, adjustsFontSizeToFit: true, children: 'Long', style });
  const text = screen.getByTestId('text');
  fireEvent(text, 'textLayout', { nativeEvent: { lines: [line] } });
  expect(StyleSheet.flatten(text.props.style).fontSize).toBe(size);
  expect(text.props.adjustsFontSizeToFit).toBe(size === 20);
});

it('gets smaller until no line ends within a word, or it is as small as it may be', () => {
  drawnStyle({ size: 20, numberOfLines: 2, adjustsFontSizeToFit: true, children: 'Morrowbean Orchard' });
  const text = screen.getByTestId('text');
  const sizeAfter = (...lines: string[]) => {
    fireEvent(text, 'textLayout', { nativeEvent: { lines: lines.map((line) => ({ height: 27.2, text: line })) } });
    return StyleSheet.flatten(text.props.style).fontSize;
  };
  const first = sizeAfter('Morrowbea', 'n Orchard');
  expect(first).toBeLessThan(20);
  const second = sizeAfter('Morrowbea', 'n Orchard');
  expect(second).toBeLessThan(first);
  expect(sizeAfter('Morrowbean ', 'Orchard')).toBe(second);
  for (let time = 0; time < 5; time += 1) sizeAfter('Morrowbea', 'n Orchard');
  expect(sizeAfter('Morrowbea', 'n Orchard')).toBe(16);
});
