/** A browser asks for a file, and offers the camera itself where there is one. */
import { files, writeContent } from '../files/index.web';
import { inBrowser } from '../host';
import { onReset } from '../standIns/resets';
import { newPicturePath } from './pictureFile';
import type { ChosenPicture, PictureChooser, PictureOrigin } from './types';

let offered: ChosenPicture | null = null;

function askForFile(origin: PictureOrigin): Promise<File | null> {
  return new Promise((resolve) => {
    const input = document.createElement('input');
    input.type = 'file';
    input.accept = 'image/*';
    if (origin === 'camera') input.capture = 'environment';
    input.onchange = () => resolve(input.files?.[0] ?? null);
    input.oncancel = () => resolve(null);
    input.click();
  });
}

export const pictureChooser: PictureChooser = {
  async choose(origin) {
    if (!inBrowser) return offered;
    const file = await askForFile(origin);
    if (!file) return null;
    const { width, height } = await createImageBitmap(file);
    const path = await newPicturePath(files);
    await writeContent(path, file);
    return { uri: `file://${path}`, width, height };
  },
};

export const pictureChooserControls = {
  /** What the person takes or chooses from now on; null for somebody who closes the chooser. */
  offerPicture(picture: ChosenPicture | null): void {
    offered = picture;
  },
};

onReset(() => {
  offered = null;
});
