/** What flies, drawn once; tells when it can be seen. */
import { useCallback, useEffect, useRef } from 'react';
import { uiThread } from '@/platform/uiThread';
import { CachedImage } from '@/shared/ui/images/CachedImage';
import { IMAGES } from '@/shared/ui/images/pictures';
import AppLogo from '@/shared/ui/logo/AppLogo';
import type { Size } from '../face/geometry';
import { CardFront } from '../presentation/CardFront';
import type { MorphElement, ReadyStrategy } from './context';
import { transitionToAnimating } from './steps';

/** A picture that takes longer appears in flight. */
const PICTURE_WITHIN = 120;

export interface GhostContentProps {
  readonly element: MorphElement;
  readonly size: Size;
  /** Absent as long as nothing flies. */
  readonly transitionId?: number;
  readonly readyStrategy?: ReadyStrategy;
}

export function GhostContent({ element, size, ...flight }: GhostContentProps) {
  const image = element.elementType === 'card' ? element.payload.data.image : undefined;
  const handlePicture = useTakeOff({ ...flight, awaitsPicture: Boolean(image?.source ?? image?.preview) });
  switch (element.elementType) {
    case 'card':
      return (
        <CardFront
          data={element.payload.data}
          slotSize={size}
          showBadge={false}
          showInitials={false}
          transition="none"
          onImageReady={handlePicture}
        />
      );
    case 'message': {
      const { previewUrl, backgroundColor } = element.payload;
      return (
        <CachedImage
          source={previewUrl ? { uri: previewUrl } : undefined}
          placeholder={IMAGES.MESSAGE_COVER}
          resizeMode="cover"
          style={{ ...size, backgroundColor }}
        />
      );
    }
    case 'logo':
      return <AppLogo size={size.width} variant="colored" />;
  }
}

interface TakeOff extends Pick<GhostContentProps, 'transitionId' | 'readyStrategy'> {
  readonly awaitsPicture: boolean;
}

/** Lets the flight begin once all is drawn; answers what to call when the picture is there. */
function useTakeOff({ transitionId, readyStrategy, awaitsPicture }: TakeOff): () => void {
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
    takeOff();
    const timer = transitionId && setTimeout(() => done('picture'), PICTURE_WITHIN);
    return () => clearTimeout(timer);
  }, [transitionId, takeOff, done]);
  useEffect(() => {
    const tell = () => done('layout');
    if (readyStrategy === 'immediate') return tell();
    return uiThread.whenDrawn(tell);
  }, [done, readyStrategy]);
  return useCallback(() => done('picture'), [done]);
}
