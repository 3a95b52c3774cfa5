/** A browser asks for a file, and offers the camera itself where there is one. */
import { files, writeContent } from '../files/index.web';
import { inBrowser } from '../host';
import { pictures } from '../pictures/index.web';
import { onReset } from '../standIns/resets';
import { fitPicture, newPicturePath } from './pictureFile';
import type { ChosenPicture, PictureChooser, PictureWishes } from './types';

let offered: ChosenPicture | null = null;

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
