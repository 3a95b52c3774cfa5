import { setCardPictureEditor } from '@/cards/pictureEditor';
import { ChosenPictures, chooseCardPicture } from '../../interim/pictureEditor';
import type { Area } from './area';
import { ComingCommand } from './coming/refusals';

export const media = {
  begin: { beforeScreens: () => setCardPictureEditor(chooseCardPicture) },
  commands: { media: (object) => new ComingCommand(object) },
  around: () => ChosenPictures,
} satisfies Area;
