import { setCardPictureEditor } from '@/cards/pictureEditor';
import { getPartyServices } from '@/core/services';
import { MediaActionCommand } from '@/media/command/mediaCommand';
import { changeCardPicture } from '@/media/imageEditor';
import { startImageWarmup } from '@/media/imageWarmup';
import { PictureEditing } from '@/media/PictureEditing';
import { clearLeftPictures, forgetPictures, sendLeftPictures } from '@/media/pictureFiles';
import type { Area } from './area';

export const media = {
  begin: {
    beforeScreens: () => setCardPictureEditor(changeCardPicture),
    drawn: startImageWarmup,
    synced: async () => {
      await sendLeftPictures();
      await clearLeftPictures();
    },
  },
  commands: { media: () => new MediaActionCommand(getPartyServices) },
  around: () => PictureEditing,
  forget: forgetPictures,
} satisfies Area;
