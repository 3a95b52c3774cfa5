import { act } from '@testing-library/react-native';
import { clearPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import { files } from '@/platform/files';
import { pictureChooser } from '@/platform/pictureChooser';
import { ModalManager } from '@/shared/ui/modals/ModalManager';
import { showActionSheet } from '@/shared/ui/overlays/ActionSheet';
import { draw } from '@/shared/ui/testing/draw';
import { changePicture } from './imageEditor';

jest.mock('@/shared/ui/overlays/ActionSheet', () => ({ showActionSheet: jest.fn() }));

it('opens no editor, and keeps no photo, when the session has ended while the person chose one', async () => {
  const LIBRARY = 1;
  jest.mocked(showActionSheet).mockResolvedValue(LIBRARY);
  setPartyServices({} as PartyServices);
  const path = `${files.temporaryPath}/chosen.jpg`;
  await files.write(path, 'a photo', 'utf8');
  jest.spyOn(pictureChooser, 'choose').mockImplementation(async () => {
    clearPartyServices();
    return { uri: `file://${path}`, width: 4, height: 3 };
  });
  draw(null);
  const answer = await act(() => changePicture({ cropFrame: { aspectRatio: '1:1', shape: 'circle' } }));
  expect([answer, ModalManager.getModalCount()]).toEqual(['unchanged', 0]);
  expect(await files.exists(path)).toBe(false);
});
