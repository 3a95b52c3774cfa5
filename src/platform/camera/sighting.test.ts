import type { Barcode } from 'react-native-vision-camera-barcode-scanner';
import { toSighting } from './sighting.ios';

it('stands codes upright that an iPhone finds on its side', () => {
  // In the upper left corner of the phone, which is the lower left one of the sensor.
  const boundingBox = { left: 10, right: 40, top: 600, bottom: 700 };
  const cornerPoints = [{ x: 10, y: 700 }];
  const found = [{ format: 'qr-code', rawValue: 'hello', boundingBox, cornerPoints } as Barcode];
  expect(toSighting(found, { width: 1280, height: 720 })).toEqual({
    codes: [
      { format: 'qr', text: 'hello', box: { x: 20, y: 10, width: 100, height: 30 }, corners: [{ x: 20, y: 10 }] },
    ],
    picture: { width: 720, height: 1280 },
  });
});
