import { act, renderHook } from '@testing-library/react-native';
import { globalI18nManager } from '@/core/i18n/manager';
import { clearPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import { files } from '@/platform/files';
import { pictureChooser } from '@/platform/pictureChooser';
import type { PictureEditorProps } from '@/shared/ui/images/imageEditor';
import { ModalManager } from '@/shared/ui/modals/ModalManager';
import { showActionSheet } from '@/shared/ui/overlays/ActionSheet';
import { draw } from '@/shared/ui/testing/draw';
import { changePicture, useImageEditor } from './imageEditor';

jest.mock('@/shared/ui/overlays/ActionSheet', () => ({ showActionSheet: jest.fn() }));

const CIRCLE = { aspectRatio: '1:1', shape: 'circle' } as const;

beforeAll(() => globalI18nManager.init());
beforeEach(() => {
  jest.restoreAllMocks();
  jest.mocked(showActionSheet).mockReset().mockResolvedValue(-1);
  setPartyServices({} as PartyServices);
});

interface Case {
  readonly has?: string;
  readonly openings?: Pick<PictureEditorProps, 'allowCamera' | 'allowGallery' | 'allowRemove'>;
  /** Without a question: the library opens, or nothing happens. */
  readonly labels?: readonly string[];
  readonly opensLibrary?: boolean;
}

const PICTURE = 'https://a.example/me.png';

it.each<Case>([
  { labels: ['Take a photo', 'Choose a photo'] },
  { has: PICTURE, labels: ['Adjust photo', 'Take a photo', 'Choose a photo', 'Remove photo'] },
  { has: PICTURE, openings: { allowCamera: false, allowRemove: false }, labels: ['Adjust photo', 'Choose a photo'] },
  { openings: { allowCamera: false }, opensLibrary: true },
  { openings: { allowCamera: false, allowGallery: false } },
])('offers the ways that are open, and asks only where there are several: %j', async (given) => {
  const { has, openings, labels, opensLibrary = false } = given;
  const choose = jest.spyOn(pictureChooser, 'choose').mockResolvedValue(null);
  const options = { cropFrame: CIRCLE, onImageChange: jest.fn(), directImageUri: has, ...openings };
  const { result } = renderHook(() => useImageEditor(options));
  await act(async () => result.current.showSourceSelection());
  const [request] = jest.mocked(showActionSheet).mock.calls[0] ?? [];
  expect(request?.options.map(({ label }) => label)).toEqual(labels);
  expect(choose).toHaveBeenCalledTimes(opensLibrary ? 1 : 0);
  expect(result.current.loading).toBe(false);
});

it('begins one way at a time, and hands its failure to the screen', async () => {
  let fail: (cause: Error) => void = () => undefined;
  const choosing = new Promise<null>((_, reject) => {
    fail = reject;
  });
  const choose = jest.spyOn(pictureChooser, 'choose').mockReturnValue(choosing);
  const onError = jest.fn();
  const { result } = renderHook(() => useImageEditor({ cropFrame: CIRCLE, onImageChange: jest.fn(), onError }));
  const { chooseFromGallery } = result.current;
  await act(async () => {
    const first = chooseFromGallery();
    expect(await chooseFromGallery()).toBeNull();
    fail(new Error('torn'));
    await first;
  });
  expect(choose).toHaveBeenCalledTimes(1);
  expect(onError.mock.calls).toMatchObject([[{ message: "This picture can't be opened. Please choose another one." }]]);
});

it('opens no editor, and keeps no photo, when the session has ended while the person chose one', async () => {
  const LIBRARY = 1;
  jest.mocked(showActionSheet).mockResolvedValue(LIBRARY);
  const path = `${files.temporaryPath}/chosen.jpg`;
  await files.write(path, 'a photo', 'utf8');
  jest.spyOn(pictureChooser, 'choose').mockImplementation(async () => {
    clearPartyServices();
    return { uri: `file://${path}`, width: 4, height: 3 };
  });
  draw(null);
  const answer = await act(() => changePicture({ cropFrame: CIRCLE }));
  expect([answer, ModalManager.getModalCount()]).toEqual(['unchanged', 0]);
  expect(await files.exists(path)).toBe(false);
});

it('offers another photo to whoever edits the last one again, and keeps that one meanwhile', async () => {
  const [chosen, kept] = ['chosen', 'kept'].map((name) => `${files.temporaryPath}/${name}.jpg`);
  for (const path of [chosen, kept]) await files.write(String(path), 'a photo', 'utf8');
  const saved = { id: 'p', uri: 'file:///cut.webp', originalUri: `file://${kept}` };
  const answers = [saved, 'again', null];
  jest.spyOn(ModalManager, 'showModal').mockImplementation(async ({ props, onClose }) => {
    const answer = answers.shift();
    if (answer) Reflect.get(props ?? {}, 'onAnswer')(answer);
    else onClose?.();
    return 'editor';
  });
  const choose = jest.spyOn(pictureChooser, 'choose');
  choose.mockResolvedValueOnce({ uri: `file://${chosen}`, width: 4, height: 3 }).mockResolvedValueOnce(null);
  const [ADJUST, LIBRARY] = [0, 1];
  jest.mocked(showActionSheet).mockResolvedValueOnce(LIBRARY).mockResolvedValueOnce(ADJUST);
  expect(await changePicture({ cropFrame: CIRCLE })).toBe(saved);
  expect(await changePicture({ cropFrame: CIRCLE, current: saved })).toBe('unchanged');
  expect([choose.mock.calls.length, answers]).toEqual([2, []]);
  expect([await files.exists(String(chosen)), await files.exists(String(kept))]).toEqual([false, true]);
});
