import { setCardPictureEditor } from '@/cards/pictureEditor';
import { getPartyServices } from '@/core/services';
import { MediaActionCommand } from '@/media/command/mediaCommand';
import { changeCardPicture } from '@/media/imageEditor';
import { startImageWarmup } from '@/media/imageWarmup';
import { PictureEditing } from '@/media/PictureEditing';
import { clearLeftPictures, forgetPictures } from '@/media/pictureFiles';
import type { Area } from './area';

export const media = {
  begin: {
    beforeScreens: () => setCardPictureEditor(changeCardPicture),
    drawn: startImageWarmup,
    settled: () => clearLeftPictures(),
  },
  commands: { media: () => new MediaActionCommand(getPartyServices) },
  around: () => PictureEditing,
  forget: forgetPictures,
} satisfies Area;
