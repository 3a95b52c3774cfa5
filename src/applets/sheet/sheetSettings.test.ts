import { readSheetSettings } from './sheetSettings';

it('takes the looks and gestures of a sheet from a brand, and nothing that would keep people in it', () => {
  const looks = { backdropOpacity: 0.2, enableOverDrag: false, handleStyle: { paddingTop: 4 } };
  const given = { ...looks, style: { margin: 8, transform: [{ scale: 0 }] }, topInset: 'none' };
  const harmful = { disableBack: true, dedupeKey: 'x', component: 'x', onClose: 'x', snapPoints: [0] };
  expect(readSheetSettings({ ...given, ...harmful })).toEqual({ ...looks, style: { margin: 8 } });
  expect(readSheetSettings('all')).toEqual({});
  // Where somebody speaks, the frame is the app's.
  const gestures = { enablePanDownToClose: false, enableHandlePanningGesture: false };
  const frame = {
    ...gestures,
    backgroundStyle: { height: 900, top: -50 },
    topInset: -50,
    bottomInset: -50,
    detached: true,
  };
  expect(readSheetSettings({ ...looks, ...frame }, 'Café')).toEqual({ backdropOpacity: 0.2, enableOverDrag: false });
});
