/**
 * The one way to a new picture, for cards and people alike: where it comes from, the camera or the phone's photos,
 * then the editor. Whoever asks gets one answer, at the end.
 */
import { type FunctionComponent, useRef, useState } from 'react';
import { DEFAULT_CROP_FRAME } from '@/cards/cardGeometry';
import type { CardPictureEditor } from '@/cards/pictureEditor';
import { AppError } from '@/core/errors/appError';
import { asError } from '@/core/errors/caught';
import { errMessage } from '@/core/errors/userMessage';
import { translate } from '@/core/i18n/translate';
import { PermissionFeature } from '@/core/permissions/vocabulary';
import { getPartyServices, hasPartyServices } from '@/core/services';
import { isError } from '@/core/util/objects';
import type { CameraSide } from '@/platform/camera/types';
import { pictureChooser } from '@/platform/pictureChooser';
import { LONGEST_SIDE } from '@/platform/pictureChooser/pictureFile';
import { returnCamera, whenCameraIsFree } from '@/shared/ui/camera/cameraTurns';
import { PermissionDialog } from '@/shared/ui/dialogs/PermissionDialog';
import type { EditedPicture, PictureEditorProps } from '@/shared/ui/images/imageEditor';
import { ModalManager } from '@/shared/ui/modals/ModalManager';
import type { GivenToContent, ModalOptions } from '@/shared/ui/modals/types';
import { showActionSheet } from '@/shared/ui/overlays/ActionSheet';
import { showErrorDialog } from '@/shared/ui/overlays/showErrorDialog';
import { CameraCapture, type TakenPhoto } from './camera/CameraCapture';
import { handleError } from './editor/explainFailure';
import { type CropFrame, type EditedSource, type EditorAnswer, ImageEditor } from './editor/ImageEditor';
import type { SavedPicture } from './editor/savePicture';
import { deletePictures } from './pictureFiles';

type CurrentPicture = Pick<EditedPicture, 'uri' | 'id' | 'originalUri'> & { readonly cropData?: unknown };

type Openings = Pick<PictureEditorProps, 'constraints' | 'allowCamera' | 'allowGallery' | 'allowRemove'>;

interface PictureWishes extends Openings {
  readonly cropFrame: CropFrame;
  /** What is there now, to be edited or removed. */
  readonly current?: CurrentPicture | null;
  /** Hears of a picture that the person gave up after it failed. They have read why. */
  readonly onError?: (error: Error) => void;
}

interface Opened<Answer> {
  /** Null when it was closed in any way. */
  readonly answer: Promise<Answer | null>;
  readonly hide: () => void;
}

/** The screen stays after its answer, until it is hidden. */
function open<Answer, Props extends object>(
  component: FunctionComponent<Props>,
  propsFor: (onAnswer: (answer: Answer) => void) => NoInfer<Omit<Props, keyof GivenToContent>>,
  animationType: ModalOptions['animationType'],
): Opened<Answer> {
  let hide: () => void = () => undefined;
  const answer = new Promise<Answer | null>((resolve, reject) => {
    const shown = ModalManager.showModal<Props>({
      component,
      position: 'full',
      backdrop: false,
      backdropDismiss: false,
      animationType,
      props: propsFor(resolve),
      // By its own button, the phone's way back, or whoever hides all modals.
      onClose: () => resolve(null),
    });
    shown.catch(reject);
    hide = () => void shown.then((id) => ModalManager.hideModal(id));
  });
  return { answer, hide };
}

export async function requireCamera(): Promise<void> {
  if (await getPartyServices().permissionRepository.requestPermission(PermissionFeature.CAMERA)) return;
  const feature = translate('permissions.features.camera');
  throw new AppError({ message: translate('permissions.required', { feature }) });
}

/** Selfies follow selfies. */
let lastSide: CameraSide = 'back';

/** Null when the person took none. The camera stays until it is hidden. */
export async function takePhoto(
  wishes: Partial<Pick<PictureWishes, 'cropFrame'>> & { readonly side?: CameraSide } = {},
): Promise<{ readonly photo: TakenPhoto; readonly hide: () => void } | null> {
  await requireCamera();
  await whenCameraIsFree();
  const camera = open<TakenPhoto, Parameters<typeof CameraCapture>[0]>(
    CameraCapture,
    (onPhoto) => ({
      ...wishes,
      title: translate('photo.take'),
      firstSide: wishes.side ?? lastSide,
      onPhoto,
      onFailure: () => void showErrorDialog({ message: errMessage('image_capture_failed'), buttons: 'ok' }),
    }),
    'fade',
  );
  const photo = await camera.answer;
  if (!photo) {
    returnCamera();
    return null;
  }
  lastSide = photo.side;
  const hide = () => {
    returnCamera();
    camera.hide();
  };
  return { photo, hide };
}

interface Found {
  readonly source: EditedSource;
  readonly hideBehind?: () => void;
}

/** Leads whoever has refused the camera to where that can be changed. */
async function askForCamera(): Promise<boolean> {
  if (await getPartyServices().permissionRepository.requestPermission(PermissionFeature.CAMERA)) return true;
  return (await PermissionDialog.show(PermissionFeature.CAMERA, { dismissable: true })).granted;
}

async function findByCamera({ cropFrame }: PictureWishes): Promise<Found | null> {
  if (!(await askForCamera())) return null;
  const taken = await takePhoto({ cropFrame });
  if (!taken) return null;
  const { uri, shownTurn } = taken.photo;
  // The picture is upright however the phone was held: then it may lie otherwise than in the camera's view.
  return { source: { uri, isFromView: shownTurn === 0, origin: 'camera' }, hideBehind: taken.hide };
}

async function findInLibrary(): Promise<Found | null> {
  const wishes = { maxWidth: LONGEST_SIDE, maxHeight: LONGEST_SIDE };
  const picture = await pictureChooser.choose('library', wishes).catch((cause: unknown) => {
    throw new AppError({ message: translate('photo.unreadable'), cause });
  });
  return picture && { source: { uri: picture.uri, origin: 'library' } };
}

/** The picture that was made last, and out of what: at its next edit the person can still take another photo. */
let lastMade: { readonly uri: string; readonly origin?: EditedSource['origin'] } | undefined;

/** Only what was found for this edit: the whole picture behind the current one is kept with it. */
const forget = ({ uri, origin, isKept }: EditedSource): void => {
  if (origin && !isKept) void deletePictures(uri);
};

/** Whoever wants another picture has the one before until there is one. */
async function findAnother(way: Way, wishes: PictureWishes, { source }: Found): Promise<Found> {
  const found = await way(wishes).catch(async (cause: unknown) => {
    await showErrorDialog({ message: errMessage(cause), buttons: 'ok' });
    return null;
  });
  if (!found) return { source };
  forget(source);
  return found;
}

async function edit({ source, hideBehind }: Found, wishes: PictureWishes): Promise<EditorAnswer | null> {
  const { cropFrame, constraints } = wishes;
  if (!hasPartyServices()) {
    // The session has ended while the person was among their photos.
    forget(source);
    return null;
  }
  let isOver = false;
  const editor = open<EditorAnswer, Parameters<typeof ImageEditor>[0]>(
    ImageEditor,
    (answer) => ({
      title: translate('photo.edit'),
      source,
      cropFrame,
      constraints,
      onReady: () => hideBehind?.(),
      onAnswer(found) {
        if (!isOver) answer(found);
        // Closed while it was being saved: the old picture stays.
        else if (typeof found === 'object' && 'uri' in found) void deletePictures(found.uri, found.originalUri);
      },
    }),
    hideBehind ? 'none' : 'fade',
  );
  let answer: EditorAnswer | null = null;
  try {
    answer = await editor.answer;
    return answer;
  } finally {
    isOver = true;
    hideBehind?.();
    editor.hide();
    if (answer !== 'again') forget(source);
  }
}

/** Whether the person wants to try another picture. */
const explain = (failure: unknown): Promise<boolean> =>
  new Promise((resolve) => {
    void handleError(
      failure,
      () => resolve(true),
      () => resolve(false),
    );
  });

type Way = (wishes: PictureWishes) => Promise<Found | null>;

const editCurrent: Way = async ({ current }) => {
  if (!current) return null;
  const { id, cropData, originalUri, uri } = current;
  const origin = lastMade?.uri === uri ? lastMade.origin : undefined;
  return { source: { id, cropData, uri: originalUri || uri, origin, isKept: true } };
};

const WAY_BACK = { camera: findByCamera, library: findInLibrary } satisfies Record<string, Way>;

/** The only way that is left needs no question. */
async function askForWay(wishes: PictureWishes): Promise<Way | 'removed' | undefined> {
  const { current, allowCamera = true, allowGallery = true, allowRemove = true } = wishes;
  const ways = [
    ...(current ? [{ label: translate('photo.edit'), way: editCurrent }] : []),
    ...(allowCamera ? [{ label: translate('photo.take'), way: findByCamera }] : []),
    ...(allowGallery ? [{ label: translate('photo.chooseFromGallery'), way: findInLibrary }] : []),
    ...(current && allowRemove
      ? [{ label: translate('photo.remove'), isDestructive: true, way: 'removed' as const }]
      : []),
  ];
  if (ways.length <= 1) return ways[0]?.way;
  return ways[await showActionSheet({ title: translate('photo.selectSource'), options: ways })]?.way;
}

export async function changePicture(
  wishes: PictureWishes,
  chosen?: Way,
): Promise<SavedPicture | 'removed' | 'unchanged'> {
  let way = chosen ?? (await askForWay(wishes));
  let former: Found | null = null;
  while (way) {
    if (way === 'removed') return way;
    const found: Found | null = former ? await findAnother(way, wishes, former) : await way(wishes);
    former = null;
    if (!found) return 'unchanged';
    const answer = await edit(found, wishes);
    if (answer === null) return 'unchanged';
    const { origin } = found.source;
    if (answer === 'again') {
      former = found;
      if (origin) way = WAY_BACK[origin];
      continue;
    }
    if ('uri' in answer) {
      lastMade = { uri: answer.uri, origin };
      return answer;
    }
    if (!(await explain(answer.failure))) {
      if (isError(answer.failure)) wishes.onError?.(answer.failure);
      return 'unchanged';
    }
    way = await askForWay(wishes);
  }
  return 'unchanged';
}

export const changeCardPicture: CardPictureEditor = ({ current }) =>
  changePicture({ cropFrame: DEFAULT_CROP_FRAME, current });

type ImageEditorOptions = Omit<PictureEditorProps, 'children'>;

/** All ways to a new picture, for a screen. While one is gone, no other begins. */
export function useImageEditor(options: ImageEditorOptions) {
  const { currentImageResult, directImageUri, onImageChange, onError, ...openings } = options;
  const { allowCamera: cameraAvailable = true, allowGallery: galleryAvailable = true } = openings;
  const [loading, setLoading] = useState(false);
  const isBusy = useRef(false);
  const shown = currentImageResult?.uri ? currentImageResult : directImageUri ? { uri: directImageUri } : null;

  /** Answers the address of the new picture. */
  const change = async (way?: Way, current: CurrentPicture | null = shown): Promise<string | null> => {
    if (isBusy.current) return null;
    isBusy.current = true;
    setLoading(true);
    try {
      const answer = await changePicture({ ...openings, current, onError }, way);
      if (answer !== 'unchanged') onImageChange(answer === 'removed' ? null : answer);
      return typeof answer === 'object' ? answer.uri : null;
    } catch (cause) {
      onError?.(asError(cause));
      return null;
    } finally {
      isBusy.current = false;
      setLoading(false);
    }
  };
  return {
    loading,
    cameraAvailable,
    galleryAvailable,
    showSourceSelection: () => void change(),
    openImageEditor: (source: string | CurrentPicture) =>
      change(editCurrent, typeof source === 'string' ? { uri: source } : source),
    takePhoto: () => change(findByCamera),
    chooseFromGallery: () => change(findInLibrary),
  };
}

/** For the pictures of people. */
export const PictureEditor = ({ children, ...options }: PictureEditorProps) => children(useImageEditor(options));
