import { screen } from '@testing-library/react-native';
import type { Address } from '@/data/records/person/contact';
import { draw } from '@/shared/ui/testing/draw';
import { AddressAccordion } from './AddressAccordion';

it('lists addresses by their short texts, and nothing for anybody while it is closed', () => {
  const addresses = [
    { id: 'h', type: 'home', short: 'Tidal Walk', formatted: '12 Tidal Walk' },
    { id: 'o', type: 'work', short: '', formatted: '9 Harbour Road' },
  ] as unknown as Address[];
  const { rerender } = draw(<AddressAccordion addresses={addresses} isExpanded />);
  expect(screen.getByText('Tidal Walk')).toBeTruthy();
  expect(screen.getByText(/Harbour Road/)).toBeTruthy();
  rerender(<AddressAccordion addresses={addresses} isExpanded={false} />);
  expect(screen.queryByText('Tidal Walk')).toBeNull();
});
