import { act, renderHook } from '@testing-library/react-native';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { openStore } from '@/core/storage/stores';
import { useCountry } from './useCountry';

it('follows the person to another country', () => {
  openStore('installation-locale').set('current-country', 'SG');
  const { result } = renderHook(useCountry);
  expect(result.current).toBe('SG');
  act(() => globalEventEmitter.emit(Events.LOCATION_COUNTRY_CHANGED, { country: 'MY' }));
  expect(result.current).toBe('MY');
});
