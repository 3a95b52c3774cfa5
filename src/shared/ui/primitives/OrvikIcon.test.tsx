import { render, screen } from '@testing-library/react-native';
import { ThemeProvider } from '@/shared/ui/theme/ThemeProvider';
import { OrvikIcon } from './OrvikIcon';

it('tells screen readers the words of its owner, and never what its glyph is called', () => {
  render(
    <ThemeProvider>
      <OrvikIcon name="location-2" />
      <OrvikIcon name="chevron_right" type="material" />
      <OrvikIcon name="user-outline" accessibilityLabel="Profile" />
    </ThemeProvider>,
  );
  expect(screen.getAllByRole('image').map(({ props }) => props.accessibilityLabel)).toEqual(['Profile']);
  expect(screen.queryByLabelText(/location|chevron|outline/)).toBeNull();
});
