import { renderHook, waitFor } from '@testing-library/react-native';
import { forgetPictures } from './pictureFiles';
import { useUserImageStorage } from './useUserImageStorage';

afterEach(forgetPictures);

it('answers nothing before the store is open and for what fails, and tells only of the latter', async () => {
  const onError = jest.fn();
  const { result } = renderHook(() => useUserImageStorage({ onError }));
  expect([await result.current.save('aGk=', 'webp'), result.current.getQualityConfig()]).toEqual([null, null]);
  expect(onError).not.toHaveBeenCalled();
  await waitFor(() => expect(result.current.isReady).toBe(true));

  const { save, getItems, prepareForUpload, deleteItem } = result.current;
  const saved = await save('aGk=', 'webp', { source: 'editor' });
  await save('aGk=', 'jpg', { source: 'camera' });
  await prepareForUpload(saved?.id);
  expect(await getItems({ stage: 'cached' })).toMatchObject([{ id: saved?.id }]);
  expect(await getItems({ source: 'camera' })).toMatchObject([{ mimeType: 'image/jpeg' }]);
  expect([await prepareForUpload(undefined), await save(7, 'webp')]).toEqual([null, null]);
  expect(onError.mock.calls.map(([{ message }]) => message)).toEqual([
    'No image item ID provided',
    'Failed to prepare image data for writing',
  ]);
  expect(await deleteItem(saved?.id ?? '')).toBe(true);
});
