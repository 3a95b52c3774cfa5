import { screen } from '@testing-library/react-native';
import { draw } from '@/shared/ui/testing/draw';
import { OrvikIcon } from './OrvikIcon';

it('tells screen readers the words of its owner, and never what its glyph is called', () => {
  draw(
    <>
      <OrvikIcon name="location-2" />
      <OrvikIcon name="chevron_right" type="material" />
      <OrvikIcon name="user-outline" accessibilityLabel="Profile" />
    </>,
  );
  expect(screen.getAllByRole('image').map(({ props }) => props.accessibilityLabel)).toEqual(['Profile']);
  expect(screen.queryByLabelText(/location|chevron|outline/)).toBeNull();
});
