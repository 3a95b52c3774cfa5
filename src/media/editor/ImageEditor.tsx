/** People fit a picture into a frame: they move, scale and turn it, and may pull the frame. */
import { useEffect, useMemo, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { GestureDetector, GestureHandlerRootView } from 'react-native-gesture-handler';
import { useSharedValue } from 'react-native-reanimated';
import { errMessage } from '@/core/errors/userMessage';
import { logger } from '@/core/log/logger';
import { useIsGone } from '@/core/util/useIsGone';
import type { EditorConstraints } from '@/shared/ui/images/imageEditor';
import { showErrorDialog } from '@/shared/ui/overlays/showErrorDialog';
import { ForcedTheme } from '@/shared/ui/theme/ThemeProvider';
import { newScene, readCrop, readRatio, sceneOfCrop } from '../geometry/crop';
import { type Room, useRoom } from '../geometry/room';
import {
  CORNERS,
  cover,
  coverScale,
  EDGES,
  type Handle,
  reachOf,
  type Scene,
  type Size,
  settle,
  turnScene,
} from '../geometry/scene';
import { deletePictures } from '../pictureFiles';
import { EditorCanvas } from './EditorCanvas';
import { EditorControls } from './EditorControls';
import { type LoadedPicture, loadPicture, type PictureSource } from './loadPicture';
import { type SavedPicture, savePicture } from './savePicture';
import { useEditorTouch } from './useEditorTouch';
import { useScene } from './useScene';

export interface CropFrame {
  /** Width and height, as in "16:10". */
  readonly aspectRatio: string;
  readonly shape: 'circle' | 'rectangle';
  /** "proportional" unless given. People may give a free one another shape once they have asked for it. */
  readonly mode?: 'fixed' | 'proportional' | 'free';
}

export interface EditedSource extends PictureSource {
  /** What was cut out before. */
  readonly cropData?: unknown;
  /** The camera showed it all over the screen: it stays in its place. */
  readonly isFromView?: boolean;
  /** Where it was just taken or chosen: nobody needs the file itself once the editor has gone, in whatever way. */
  readonly origin?: 'camera' | 'library';
  /** Its file outlives the edit. */
  readonly isKept?: boolean;
}

/** "again": another photo from where this one came. The failure is one to load the picture. */
export type EditorAnswer = SavedPicture | 'again' | { readonly failure: unknown };

interface ImageEditorProps {
  /** Screen readers call the screen by it. */
  readonly title: string;
  readonly source: EditedSource;
  readonly cropFrame: CropFrame;
  readonly constraints?: EditorConstraints;
  readonly onReady: () => void;
  readonly onAnswer: (answer: EditorAnswer) => void;
  readonly onClose: () => void;
}

const log = logger('ImageEditor');
/** Those of a free frame come once people have asked for them. */
const HANDLES: Readonly<Record<NonNullable<CropFrame['mode']>, readonly Handle[]>> = {
  fixed: [],
  proportional: CORNERS,
  free: [],
};
const ALL_HANDLES = [...CORNERS, ...EDGES];

/** As the camera's view showed it: the picture filled the window. */
function viewedScene(picture: Size, ratio: number, room: Room): Scene {
  const scene = newScene(picture, ratio, room);
  const middle = { x: room.window.width / 2 - room.middle.x, y: room.window.height / 2 - room.middle.y };
  return cover({ ...scene, ...middle, scale: coverScale(picture, room.window, 0) }, picture);
}

export const ImageEditor = (props: ImageEditorProps) => (
  <ForcedTheme mode="dark">
    <Editor {...props} />
  </ForcedTheme>
);

function Editor(props: ImageEditorProps) {
  const { source, cropFrame, constraints, onAnswer, onReady, onClose } = props;
  const room = useRoom();
  const isGone = useIsGone();
  const [picture, setPicture] = useState<LoadedPicture>();
  const latest = useRef({ onAnswer, onReady });
  latest.current = { onAnswer, onReady };

  useEffect(() => {
    let loaded: LoadedPicture | undefined;
    let isWanted = true;
    loadPicture(source).then(
      (found) => {
        if (!isWanted) return found.release();
        loaded = found;
        setPicture(found);
      },
      (failure: unknown) => isWanted && latest.current.onAnswer({ failure }),
    );
    return () => {
      isWanted = false;
      loaded?.release();
    };
  }, [source]);

  const save = async (scene: Scene, edited: LoadedPicture) => {
    try {
      const saved = await savePicture(scene, edited, cropFrame.aspectRatio);
      if (isGone()) await deletePictures(saved.uri, saved.originalUri);
      else onAnswer(saved);
    } catch (cause) {
      log.error('The picture is not saved', cause);
      // All that was done to it is still there.
      if (!isGone()) await showErrorDialog({ message: errMessage(cause), buttons: 'ok' });
    }
  };

  const controls = {
    isBeside: room.hasControlsBeside,
    canTurn: constraints?.enableRotation !== false,
    origin: source.origin,
    onAgain: () => onAnswer('again'),
    onClose,
  };
  return (
    <GestureHandlerRootView style={styles.screen} accessibilityViewIsModal>
      {picture ? (
        <Workbench {...{ picture, source, cropFrame, constraints, room, controls, onReady }} onSave={save} />
      ) : (
        <EditorControls
          {...controls}
          isLoading
          isShapeFree={cropFrame.mode === 'free' ? false : undefined}
          onToggleShape={nothing}
          onTurn={nothing}
          onReset={nothing}
          onDone={async () => undefined}
        />
      )}
    </GestureHandlerRootView>
  );
}

const nothing = () => undefined;

type Controls = Pick<Parameters<typeof EditorControls>[0], 'isBeside' | 'canTurn' | 'origin' | 'onAgain' | 'onClose'>;

interface WorkbenchProps extends Pick<ImageEditorProps, 'source' | 'cropFrame' | 'constraints' | 'onReady'> {
  readonly picture: LoadedPicture;
  readonly room: Room;
  readonly controls: Controls;
  readonly onSave: (scene: Scene, picture: LoadedPicture) => Promise<void>;
}

function Workbench(props: WorkbenchProps) {
  const { picture, source, cropFrame, constraints = {}, room, controls, onReady, onSave } = props;
  const { minScale = 0, maxScale, enableRotation: canTurn } = constraints;
  const [first] = useState(() => {
    const ratio = readRatio(cropFrame.aspectRatio);
    const crop = readCrop(source.cropData);
    if (crop) return sceneOfCrop(crop, picture, room);
    const scene = source.isFromView ? viewedScene(picture, ratio, room) : newScene(picture, ratio, room);
    return { ...scene, scale: Math.max(scene.scale, minScale) };
  });
  /** Nobody is to cut out what they don't see yet. */
  const [isShown, setShown] = useState(false);
  const showUp = () => {
    setShown(true);
    requestAnimationFrame(onReady);
  };
  const scene = useScene(first);
  const isTouched = useSharedValue(false);
  const [isShapeFree, setShapeFree] = useState(false);
  const handles = isShapeFree ? ALL_HANDLES : HANDLES[cropFrame.mode ?? 'proportional'];
  const reach = useMemo(() => {
    const frame = { width: first.right - first.left, height: first.bottom - first.top };
    return reachOf(picture, frame, { minScale: minScale || undefined, maxScale, canTurn });
  }, [picture, first, minScale, maxScale, canTurn]);
  const { gesture, hold } = useEditorTouch({
    scene,
    picture,
    room,
    reach,
    handles,
    isTouched,
    isFree: isShapeFree,
  });

  // Another window, the same cut.
  const fitted = useRef(room);
  useEffect(() => {
    if (fitted.current === room) return;
    fitted.current = room;
    scene.put(settle(scene.rest.value, picture, room));
  }, [room, scene, picture]);

  return (
    <>
      <GestureDetector gesture={gesture}>
        <View style={StyleSheet.absoluteFill}>
          <EditorCanvas
            {...{ picture, handles, hold, isTouched }}
            scene={scene.shown}
            baseScale={first.scale}
            middle={room.middle}
            isRound={cropFrame.shape === 'circle'}
            onShown={showUp}
          />
        </View>
      </GestureDetector>
      <EditorControls
        {...controls}
        isLoading={!isShown}
        isShapeFree={cropFrame.mode === 'free' ? isShapeFree : undefined}
        onToggleShape={() => setShapeFree(!isShapeFree)}
        onTurn={() => scene.moveTo(turnScene(scene.rest.value, picture))}
        onReset={() => scene.moveTo(settle(first, picture, room))}
        onDone={() => onSave(settle(scene.rest.value, picture, room), picture)}
      />
    </>
  );
}

const styles = StyleSheet.create({ screen: { flex: 1, alignSelf: 'stretch' } });
