import { scaleContainerStyle, scaleTextStyle } from './balanceStyle';

it("scales a brand's measures, and leaves out those that are no numbers, which a phone could not draw", () => {
  const container = { bottom: 10, right: 'far', paddingVertical: null, backgroundColor: '#FFFFFF' };
  expect(scaleContainerStyle(container, 0.5)).toEqual({ bottom: 5, backgroundColor: '#FFFFFF' });
  const text = { fontSize: 'big', textShadowRadius: 4, textShadowOffset: { width: 2, height: 'x' } };
  expect(scaleTextStyle(text, 0.5)).toEqual({ textShadowRadius: 2, textShadowOffset: { width: 1, height: 0 } });
});
