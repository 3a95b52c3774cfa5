import { LOCATION } from '@/core/errors/codes';
import { FallbackProvider } from './services/base';

it.each([
  ['37.7749, -122.4194', 37.7749, -122.4194],
  ['37.7749 N, 122.4194 W', 37.7749, -122.4194],
  ['at 33.9 S 18.4 E', -33.9, 18.4],
  ['lat: 1.3 lng: 103.8', 1.3, 103.8],
  ['Latitude: -1.3, longitude: 103.8', -1.3, 103.8],
  ['1.3 103.8', 1.3, 103.8],
  ['95, 10', null, null],
  ['1.5 , 2', null, null],
  ['Orchard Road', null, null],
])('reads "%s" without any service', async (text, lat, lng) => {
  const positions = new FallbackProvider().reverseGeocode(text);
  if (lat === null) await expect(positions).rejects.toMatchObject({ code: LOCATION.LOCATION_INVALID_COORDINATES });
  else expect(await positions).toMatchObject([{ lat, lng, accuracy: 100 }]);
});
