/**
 * The way from a card to the person's own photo for it: the camera, the gallery, cutting it out. That is
 * a subject of its own, which the app hands in from above.
 */
import type { EditedCardImage } from './face/images';

interface CardPictureRequest {
  /** The photo that the card has now; it can be changed or removed. */
  readonly current: EditedCardImage | null;
}

/** "removed" leaves the card without a photo, "unchanged" is for somebody who thought better of it. */
export type CardPictureEditor = (request: CardPictureRequest) => Promise<EditedCardImage | 'removed' | 'unchanged'>;

let editor: CardPictureEditor = async () => 'unchanged';

export const setCardPictureEditor = (next: CardPictureEditor): void => {
  editor = next;
};

export const editCardPicture: CardPictureEditor = (request) => editor(request);
