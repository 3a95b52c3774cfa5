/** A browser asks for a file, and offers the camera itself where there is one. */
import { files, writeContent } from '../files/index.web';
import { inBrowser } from '../host';
import { pictures } from '../pictures/index.web';
import { onReset } from '../standIns/resets';
import { endingOf, fitPicture, newPicturePath } from './pictureFile';
import type { ChosenPicture, ChosenVideo, PictureChooser, PictureWishes } from './types';

let offered: ChosenPicture | null = null;
let offeredVideo: ChosenVideo | null = null;

function askForFiles(settings: Partial<HTMLInputElement>): Promise<readonly File[]> {
  return new Promise((resolve) => {
    const input = document.createElement('input');
    Object.assign(input, { type: 'file', accept: 'image/*', ...settings });
    input.onchange = () => resolve([...(input.files ?? [])]);
    input.oncancel = () => resolve([]);
    input.click();
  });
}

async function keep(file: File, wishes: PictureWishes): Promise<ChosenPicture> {
  const { width, height } = await createImageBitmap(file);
  const path = await newPicturePath(files);
  await writeContent(path, file);
  return fitPicture({ uri: `file://${path}`, width, height }, wishes, files, pictures);
}

/** Known as soon as its first picture could be drawn. */
function readVideoSize(url: string): Promise<Pick<ChosenVideo, 'width' | 'height'>> {
  return new Promise((resolve, reject) => {
    const video = document.createElement('video');
    video.onloadedmetadata = () => resolve({ width: video.videoWidth, height: video.videoHeight });
    video.onerror = () => reject(new Error('The browser cannot play the video'));
    video.src = url;
  });
}

async function keepVideo(file: File): Promise<ChosenVideo> {
  const { type } = file;
  const path = await newPicturePath(files, endingOf(type));
  await writeContent(path, file);
  const { width, height } = type.startsWith('image/')
    ? await createImageBitmap(file)
    : await readVideoSize(files.toUri(path));
  return { uri: `file://${path}`, type, width, height };
}

export const pictureChooser: PictureChooser = {
  async choose(origin, wishes = {}) {
    if (!inBrowser) return offered;
    const capture = wishes.camera === 'front' ? 'user' : 'environment';
    const [file] = await askForFiles(origin === 'camera' ? { capture } : {});
    return file ? keep(file, wishes) : null;
  },
  async chooseSeveral(limit, wishes = {}) {
    if (!inBrowser) return offered ? [offered] : [];
    const chosen = await askForFiles({ multiple: limit > 1 });
    return Promise.all(chosen.slice(0, limit).map((file) => keep(file, wishes)));
  },
  async chooseVideos(origin, limit, withPictures = false) {
    if (!inBrowser) return offeredVideo ? [offeredVideo] : [];
    const capture = origin === 'camera' ? { capture: 'environment' } : { multiple: limit > 1 };
    const chosen = await askForFiles({ accept: withPictures ? 'image/*,video/*' : 'video/*', ...capture });
    return Promise.all(chosen.slice(0, limit).map(keepVideo));
  },
};

export const pictureChooserControls = {
  /** What the person takes or chooses from now on; null for somebody who closes the chooser. */
  offerPicture(picture: ChosenPicture | null): void {
    offered = picture;
  },
  offerVideo(video: ChosenVideo | null): void {
    offeredVideo = video;
  },
};

onReset(() => {
  offered = null;
  offeredVideo = null;
});
