/** A phone's libraries name files by address, in which "%40" stands for an "@". */
import { addressOf } from '@/platform/address';
import { sendHttp } from '../http/index';
import { pictureChooser } from '../pictureChooser/index';
import { pictures } from '../pictures/index';
import { files } from './index';

const mockStored = new Set<string>();
const mockPicture = 'file:///var/Containers/Data/Application/%40new/Library/new%20picture.jpg';

jest.mock('expo-file-system/legacy', () => {
  const transfer = async ({ from, to }: { from: string; to: string }) => {
    if (!mockStored.has(from)) throw new Error(`No such file: ${from}`);
    mockStored.add(to);
  };
  return {
    documentDirectory: 'file:///var/Containers/Data/Application/%40new/Documents/',
    cacheDirectory: 'file:///var/Containers/Data/Application/%40new/Library/',
    getInfoAsync: async (uri: string) => ({ exists: mockStored.has(uri) }),
    makeDirectoryAsync: async () => undefined,
    moveAsync: transfer,
    copyAsync: transfer,
  };
});
jest.mock('expo-image-picker', () => ({
  getPendingResultAsync: async () => null,
  launchImageLibraryAsync: async () => ({ assets: [{ uri: mockPicture, width: 8, height: 5 }] }),
  UIImagePickerPreferredAssetRepresentationMode: { Compatible: 'compatible' },
}));
jest.mock('expo-image-manipulator', () => {
  const saveAsync = async () => ({ uri: mockPicture });
  const renderAsync = async () => ({ width: 8, height: 5, release: () => undefined, saveAsync });
  const context = { renderAsync, release: () => undefined, crop: () => context };
  return { ImageManipulator: { manipulate: () => context }, SaveFormat: {} };
});

jest.mock('@react-native-community/netinfo', () => ({}));
jest.mock('../http/xhr', () => ({ exchangeByXhr: async () => ({ status: 200 }) }));

beforeEach(() => {
  mockStored.clear();
  mockStored.add(mockPicture);
});

it('keeps the picture that the person chose', async () => {
  const chosen = await pictureChooser.choose('library');
  expect(chosen?.uri).toMatch(/^file:\/\/.+\/%40new\/Documents\/media\/images\//);
  expect(mockStored).toContain(chosen?.uri);
});

it('puts a picture that was drawn where it is wanted', async () => {
  const path = `${files.cachesPath}/cut.jpg`;
  const size = { width: 8, height: 5 };
  await pictures.draw({ source: mockPicture, path, size, centre: { x: 4, y: 2 }, format: 'jpeg' });
  expect(mockStored).toContain(mockPicture.replace('new%20picture', 'cut'));
});

it('finds and sends a picture that was stored before an update moved the folders', async () => {
  const old = mockPicture.replace('%40new', 'old');
  expect(await files.exists(old)).toBe(true);
  const append = jest.spyOn(FormData.prototype, 'append');
  const body = { fields: [['image', { uri: old, name: 'picture.jpg', type: 'image/jpeg' }]] } as const;
  await sendHttp({ method: 'POST', url: addressOf('https://x'), body });
  expect(append.mock.lastCall).toMatchObject(['image', { uri: mockPicture, name: 'picture.jpg' }]);
});
