import { standIns } from '@/platform/standIns';
import { choosePhotos, takeOnePhoto } from './photos';

jest.mock('../imageEditor', () => ({ requireCamera: async () => undefined, takePhoto: async () => null }));
jest.mock('@/platform/files', () => ({ files: { size: async () => 7 } }));

const VIDEO = { uri: 'file:///documents/pictures/film.mp4', width: 1920, height: 1080, type: 'video/mp4' };

afterEach(() => standIns.reset());

it('gives a video as it is, and puts one that was taken into the gallery when that is wanted', async () => {
  standIns.offerVideo(VIDEO);
  const asset = { ...VIDEO, fileSize: 7, fileName: 'film.mp4' };
  expect(await choosePhotos(1, { mediaType: 'mixed' })).toEqual([asset]);
  expect(await takeOnePhoto({ mediaType: 'video' })).toMatchObject(asset);
  expect(standIns.savedPictures).toEqual([]);
  standIns.allowGallery(false);
  expect(await takeOnePhoto({ mediaType: 'video', saveToPhotos: true })).toMatchObject(asset);
  standIns.allowGallery(true);
  await takeOnePhoto({ mediaType: 'video', saveToPhotos: true });
  expect(standIns.savedPictures).toEqual([VIDEO.uri]);
});
