/**
 * In place of the picture editor, until there is one: people take or choose a picture, and get all of
 * it. Whoever asks already names the part that was cut out.
 */
import { type ReactNode, useState } from 'react';
import type { CardPictureEditor } from '@/cards/pictureEditor';
import { AppError } from '@/core/errors/appError';
import { translate } from '@/core/i18n/translate';
import { PermissionFeature } from '@/core/permissions/vocabulary';
import { getPartyServices } from '@/core/services';
import { generateId } from '@/core/util/ids';
import { isError } from '@/core/util/objects';
import { pictureChooser } from '@/platform/pictureChooser';
import type { PictureOrigin } from '@/platform/pictureChooser/types';
import { PictureEditorContext, type PictureEditorProps } from '@/shared/ui/images/imageEditor';
import { showActionSheet } from '@/shared/ui/overlays/ActionSheet';

async function takePicture(origin: PictureOrigin) {
  const { CAMERA } = PermissionFeature;
  if (origin === 'camera' && !(await getPartyServices().permissionRepository.requestPermission(CAMERA))) {
    const feature = translate('permissions.features.camera');
    throw new AppError({ message: translate('permissions.required', { feature }) });
  }
  const picture = await pictureChooser.choose(origin).catch((cause: unknown) => {
    throw new AppError({ message: translate('photo.unreadable'), cause });
  });
  if (!picture) return 'unchanged' as const;
  const { uri, width, height } = picture;
  const size = { width, height };
  return {
    id: generateId(),
    uri,
    originalUri: uri,
    cropData: { offset: { x: 0, y: 0 }, size, image: size, rotate: 0 },
    isRegularCard: true,
  };
}

async function askForPicture(hasPicture: boolean) {
  const ways = [
    { label: translate('photo.take'), run: () => takePicture('camera') },
    { label: translate('photo.chooseFromGallery'), run: () => takePicture('library') },
    ...(hasPicture
      ? [{ label: translate('photo.remove'), isDestructive: true, run: async () => 'removed' as const }]
      : []),
  ];
  const chosen = ways[await showActionSheet({ title: translate('photo.selectSource'), options: ways })];
  return chosen ? chosen.run() : ('unchanged' as const);
}

export const chooseCardPicture: CardPictureEditor = ({ current }) => askForPicture(current !== null);

/** For the pictures of people. */
function PictureChooserEditor({
  currentImageResult,
  directImageUri,
  onImageChange,
  onError,
  children,
}: PictureEditorProps) {
  const [loading, setLoading] = useState(false);
  const change = async () => {
    setLoading(true);
    try {
      const answer = await askForPicture(Boolean(currentImageResult?.uri || directImageUri));
      if (answer !== 'unchanged') onImageChange(answer === 'removed' ? null : answer);
    } catch (cause) {
      if (isError(cause)) onError?.(cause);
    } finally {
      setLoading(false);
    }
  };
  return children({ loading, showSourceSelection: () => void change() });
}

export const ChosenPictures = ({ children }: { readonly children: ReactNode }) => (
  <PictureEditorContext value={PictureChooserEditor}>{children}</PictureEditorContext>
);
