/** A phone's libraries name files by address, in which "%40" stands for an "@". */
import { pictureChooser } from '../pictureChooser/index';
import { pictures } from '../pictures/index';
import { files } from './index';

const mockStored = new Set<string>();
const mockPicture = 'file:///home/%40mia/caches/new%20picture.jpg';

jest.mock('expo-file-system/legacy', () => {
  const transfer = async ({ from, to }: { from: string; to: string }) => {
    if (!mockStored.has(from)) throw new Error(`No such file: ${from}`);
    mockStored.add(to);
  };
  return {
    documentDirectory: 'file:///home/%40mia/documents/',
    cacheDirectory: 'file:///home/%40mia/caches/',
    makeDirectoryAsync: async () => undefined,
    moveAsync: transfer,
    copyAsync: transfer,
  };
});
jest.mock('expo-image-picker', () => ({
  launchImageLibraryAsync: async () => ({ assets: [{ uri: mockPicture, width: 8, height: 5 }] }),
}));
jest.mock('expo-image-manipulator', () => {
  const saveAsync = async () => ({ uri: mockPicture });
  const renderAsync = async () => ({ width: 8, height: 5, release: () => undefined, saveAsync });
  const context = { renderAsync, release: () => undefined, crop: () => context };
  return { ImageManipulator: { manipulate: () => context }, SaveFormat: {} };
});

beforeEach(() => {
  mockStored.clear();
  mockStored.add(mockPicture);
});

it('keeps the picture that the person chose', async () => {
  const chosen = await pictureChooser.choose('library');
  expect(chosen?.uri).toMatch(/^file:\/\/\/home\/%40mia\/documents\/pictures\//);
  expect(mockStored).toContain(chosen?.uri);
});

it('puts a picture that was drawn where it is wanted', async () => {
  const path = `${files.cachesPath}/cut.jpg`;
  const size = { width: 8, height: 5 };
  await pictures.draw({ source: mockPicture, path, size, centre: { x: 4, y: 2 }, format: 'jpeg' });
  expect(mockStored).toContain('file:///home/%40mia/caches/cut.jpg');
});
