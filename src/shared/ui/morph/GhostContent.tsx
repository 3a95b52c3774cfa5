/** What flies, drawn once; tells when it can be seen. */
import { type ReactNode, type RefObject, useCallback, useEffect, useMemo, useRef } from 'react';
import { View } from 'react-native';
import { hasLoadedPictures } from '@/platform/loadedPictures';
import { uiThread } from '@/platform/uiThread';
import { CachedImage } from '@/shared/ui/images/CachedImage';
import { IMAGES } from '@/shared/ui/images/pictures';
import { AppLogo } from '@/shared/ui/logo/AppLogo';
import type { MorphElement, MorphElements, ReadyStrategy } from './context';
import { transitionToAnimating } from './steps';

/** A picture that takes longer appears in flight. */
const PICTURE_WITHIN = 120;

export interface GhostFaceProps<Type extends keyof MorphElements> {
  readonly element: MorphElement<Type>;
  readonly size: { readonly width: number; readonly height: number };
  /** The flight waits a moment for this: to be called at once by what has no picture to load. */
  readonly onPicture: () => void;
}

type GhostFace<Type extends keyof MorphElements> = (props: GhostFaceProps<Type>) => ReactNode;
/** How features draw what they let fly, by its type. */
export type GhostFaces = { readonly [Type in keyof MorphElements]?: GhostFace<Type> };

const OWN_FACES: GhostFaces = {
  message: function MessageGhost({ element: { payload }, size }) {
    const { previewUrl, backgroundColor } = payload;
    return (
      <CachedImage
        source={previewUrl ? { uri: previewUrl } : undefined}
        placeholder={IMAGES.MESSAGE_COVER}
        loadingPlaceholder={null}
        resizeMode="cover"
        style={{ ...size, backgroundColor }}
      />
    );
  },
  logo: function LogoGhost({ size }) {
    return <AppLogo size={size.width} variant="colored" />;
  },
};

interface GhostContentProps extends Pick<GhostFaceProps<keyof MorphElements>, 'element' | 'size'> {
  readonly faces: GhostFaces;
  /** Absent as long as nothing flies. */
  readonly transitionId?: number;
  readonly readyStrategy?: ReadyStrategy;
}

export function GhostContent({ element, size, faces, ...flight }: GhostContentProps) {
  const awaitsPicture = !(element.elementType in OWN_FACES);
  const view = useRef<View>(null);
  const onPicture = useTakeOff({ ...flight, view, awaitsPicture });
  const { width, height } = size;
  const face = useMemo(
    () => <Face element={element} size={{ width, height }} onPicture={onPicture} faces={{ ...faces, ...OWN_FACES }} />,
    [element, width, height, onPicture, faces],
  );
  return <View ref={view}>{face}</View>;
}

function Face<Type extends keyof MorphElements>({ faces, ...props }: GhostFaceProps<Type> & { faces: GhostFaces }) {
  const Drawn: GhostFace<Type> | undefined = faces[props.element.elementType];
  if (!Drawn) throw new Error(`Nobody draws the ghost of a ${props.element.elementType}`);
  return <Drawn {...props} />;
}

interface TakeOff extends Pick<GhostContentProps, 'transitionId' | 'readyStrategy'> {
  readonly view: RefObject<View | null>;
  readonly awaitsPicture: boolean;
}

/** Lets the flight begin once all is drawn; answers what to call when the picture is there. */
function useTakeOff({ transitionId, readyStrategy, view, awaitsPicture }: TakeOff): () => void {
  const missing = useRef(new Set(awaitsPicture ? ['layout', 'picture'] : ['layout']));
  const flight = useRef(transitionId);
  const takeOff = useCallback(() => {
    if (flight.current && missing.current.size === 0) uiThread.run(transitionToAnimating, flight.current);
  }, []);
  const done = useCallback(
    (part: string) => {
      if (missing.current.delete(part)) takeOff();
    },
    [takeOff],
  );
  useEffect(() => {
    flight.current = transitionId;
    if (hasLoadedPictures(view.current)) missing.current.delete('picture');
    takeOff();
    const timer = transitionId && setTimeout(() => done('picture'), PICTURE_WITHIN);
    return () => clearTimeout(timer);
  }, [transitionId, view, takeOff, done]);
  useEffect(() => {
    const tell = () => done('layout');
    if (readyStrategy === 'immediate') return tell();
    return uiThread.whenDrawn(tell);
  }, [done, readyStrategy]);
  return useCallback(() => done('picture'), [done]);
}
