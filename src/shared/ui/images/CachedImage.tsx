/**
 * The one image of the app: a shipped picture, a file or a link, out of the phone's image cache.
 *
 * Without a usable link it shows the smaller preview, else the placeholder, and that one also when
 * nothing could be loaded. A signed link that has expired is replaced once by a fresh one.
 */
import { Image, type ImageErrorEventData, type ImageLoadEventData, type ImageProps } from 'expo-image';
import { memo, useEffect, useLayoutEffect, useMemo, useRef, useState, useSyncExternalStore } from 'react';
import { type ImageStyle, type StyleProp, View } from 'react-native';
import { isRemoteUrl } from '@/core/util/url';
import { files } from '@/platform/files';
import { imageCache } from '@/platform/imageCache';
import type { CacheProfile } from '@/platform/imageCache/types';
import { preloadPicture } from '@/platform/loadedPictures';
import { network } from '@/platform/network';
import { DURATION_FAST } from '@/shared/ui/theme/motion';
import { errorInfoToError, processError, type ReportedError } from './errorHandling';
import { firstFrame, follow, isFile } from './frame';
import { type ImageLink, isShipped, isUsable, linkOf, type MaybeImageSource } from './imageSource';
import { IMAGES } from './pictures';
import { type PresignedLinks, refreshPresignedUrl } from './presignedLinks';

const SECOND_TRY_MS = 2000;

/** What loads a picture. It is chosen by the source, unless said otherwise. */
export const RenderEngine = { IMAGE: 'image', CACHE: 'cache' } as const;
export type RenderEngine = (typeof RenderEngine)[keyof typeof RenderEngine];

export interface CachedImageProps {
  readonly source?: MaybeImageSource;
  /** A smaller picture, for when the source has no usable link. */
  readonly preview?: MaybeImageSource;
  /** Null for none. */
  readonly placeholder?: MaybeImageSource;
  /** Shown while the picture loads; the placeholder when absent, null for none. */
  readonly loadingPlaceholder?: MaybeImageSource;
  readonly cacheProfile?: CacheProfile;
  readonly engine?: RenderEngine;
  readonly transition?: 'fade' | 'none';
  readonly transitionDuration?: number;
  readonly priority?: 'low' | 'normal' | 'high';
  readonly resizeMode?: 'cover' | 'contain';
  /** What is pictured, such as a card's id: under the same key a new link replaces the picture without a gap. */
  readonly sourceKey?: string;
  readonly onLoad?: (event: ImageLoadEventData) => void;
  /** The message holds no link: a signed one opens the picture to anybody. */
  readonly onError?: (error: ReportedError) => void;
  readonly style?: StyleProp<ImageStyle>;
  readonly accessible?: boolean;
  readonly accessibilityLabel?: string;
  readonly testID?: string;
}

/** Where the picture is loaded from; follows the server when another picture comes to stand there. */
function useLiveLink(link: string | undefined, profile: CacheProfile, headers: ImageLink['headers']) {
  const isLive = profile === 'web' && link !== undefined && isRemoteUrl(link);
  const read = () => (isLive ? imageCache.linkOf(link, profile) : link);
  const live = useSyncExternalStore(imageCache.watchLinks, read, read);
  const latestHeaders = useRef(headers);
  useEffect(() => {
    latestHeaders.current = headers;
  });
  useEffect(() => {
    if (isLive) void imageCache.refresh(link, latestHeaders.current);
  }, [isLive, link]);
  return live;
}

/** People wait for a picture unless it is there when its screen is shown, which may have been drawn long before. */
function useIsAwaited(link: string | undefined): boolean {
  const [isThere] = useState(() => (link ? preloadPicture(link) : () => false));
  const [isAwaited, setAwaited] = useState(() => !isThere());
  useLayoutEffect(() => setAwaited(!isThere()), [isThere]);
  return isAwaited;
}

/** The status that a failure names, links left out: their digits mean nothing. */
function readFailure(text: string) {
  const message = text.replace(/\b\w+:\/\/\S+/g, '…');
  return { message, status: Number(/\b[45]\d\d\b/.exec(message)?.[0]) || undefined };
}

const chooseLink = ({ url, front, thumbnail }: PresignedLinks, isPreview: boolean): string =>
  (isPreview ? thumbnail : front) ?? url;

export const CachedImage = memo(function CachedImage({
  source,
  preview,
  placeholder = IMAGES.CARD_DEFAULT,
  loadingPlaceholder,
  cacheProfile = 'immutable',
  engine,
  transition,
  transitionDuration = DURATION_FAST,
  priority = 'normal',
  resizeMode = 'cover',
  sourceKey,
  onLoad,
  onError,
  ...rest
}: CachedImageProps) {
  const isPreview = !isUsable(source) && isUsable(preview);
  const drawn = isUsable(source) ? source : isPreview ? preview : placeholder;
  const { uri, headers, imageId } = linkOf(drawn) ?? {};
  const link = uri ?? undefined;

  const [kept, setFrame] = useState(() => firstFrame({ link, sourceKey, imageId }));
  const frame = follow(kept, { link, sourceKey, imageId });
  if (frame !== kept) setFrame(frame);

  const liveLink = useLiveLink(frame.freshLink ?? link, cacheProfile, headers);
  const image = useMemo(() => {
    if (!liveLink) return null;
    // A browser knows the app's files by other addresses.
    return { uri: isFile(liveLink) ? files.toUri(liveLink) : liveLink, headers };
  }, [liveLink, headers]);

  const fades = transition === 'fade';
  const isAwaited = useIsAwaited(fades && !headers ? image?.uri : undefined);

  /** What is asked for now; nothing once the view is gone. */
  const asked = useRef<{ readonly link: string | undefined } | null>(null);
  useEffect(() => {
    asked.current = { link };
    return () => {
      asked.current = null;
    };
  }, [link]);

  // A dead network is no reason to go without the picture for as long as the screen lives. It can be back
  // before the failure is heard, and one that takes over breaks off what the last one was loading.
  useEffect(() => {
    if (!frame.hasFailed) return;
    // In an emptied view: a browser's would go on with the picture that is broken.
    const retry = (isRetried: boolean) =>
      setFrame((now) =>
        now.link === link ? { ...now, generation: now.generation + 1, hasFailed: false, isRetried } : now,
      );
    const timer = frame.isRetried ? undefined : setTimeout(() => retry(true), SECOND_TRY_MS);
    let wasOffline = false;
    const stop = network.watch(({ isConnected }) => {
      if (isConnected && wasOffline) retry(false);
      wasOffline = !isConnected;
    });
    return () => {
      clearTimeout(timer);
      stop();
    };
  }, [frame.hasFailed, frame.isRetried, link]);

  const handleLoad = (event: ImageLoadEventData) => {
    if (frame.hasFailed) return;
    setFrame((now) => {
      if (now.link !== link) return now;
      const { firstDrawn = liveLink } = now;
      return { ...now, shown: { link, sourceKey, imageId }, firstDrawn, isRenewed: false };
    });
    onLoad?.(event);
  };

  const handleError = async ({ error }: ImageErrorEventData) => {
    const { message, status: named } = readFailure(error);
    if (frame.hasFailed || /cancel/i.test(message)) return;
    const isRenewable = imageId !== undefined && link !== undefined && !frame.isRenewed;
    const status = named ?? (isRenewable ? await imageCache.readStatus(link, headers) : undefined);
    if (isRenewable && status === 403) {
      const links = await refreshPresignedUrl(imageId).catch(() => null);
      if (links) {
        const freshLink = chooseLink(links, isPreview);
        setFrame((now) => (now.link === link ? { ...now, freshLink, isRenewed: true } : now));
        return;
      }
    }
    // Meanwhile another link may be loading, and that one has not failed.
    if (asked.current?.link !== link) return;
    setFrame((now) => (now.shown ? now : { ...now, hasFailed: true }));
    onError?.(errorInfoToError(processError(new Error(`Image not loaded: ${message}`))));
  };

  // The same functions each time: a picture that has loaded is not drawn again for it.
  const latest = useRef<Pick<ImageProps, 'onLoad' | 'onError'>>({});
  const [heard] = useState(() => ({
    onLoad: (event: ImageLoadEventData) => latest.current.onLoad?.(event),
    onError: (event: ImageErrorEventData) => latest.current.onError?.(event),
  }));
  useLayoutEffect(() => {
    latest.current = { onLoad: handleLoad, onError: handleError };
  });

  // A browser frames a picture that could not be loaded.
  const isMissing = frame.hasFailed && placeholder === null;
  if (drawn === null || drawn === undefined || isMissing) {
    return <View {...rest} role={rest.accessibilityLabel ? 'img' : undefined} />;
  }

  const isContained = resizeMode === 'contain';
  const waiting = loadingPlaceholder === undefined ? placeholder : loadingPlaceholder;
  const standIn = isShipped(placeholder) ? placeholder : { uri: placeholder?.uri ?? undefined };
  const isFirst = frame.generation === 0 && (!frame.shown || frame.firstDrawn === liveLink);
  return (
    <Image
      {...rest}
      // A picture without a name says nothing, and screen readers pass it over.
      accessible={rest.accessible ?? Boolean(rest.accessibilityLabel)}
      accessibilityLabel={rest.accessibilityLabel ?? ''}
      source={frame.hasFailed ? standIn : isShipped(drawn) ? drawn : image}
      placeholder={isShipped(waiting) && !(isContained && link) ? waiting : null}
      placeholderContentFit={resizeMode}
      contentFit={resizeMode}
      recyclingKey={`${frame.generation}`}
      transition={fades && isAwaited && isFirst ? transitionDuration : 0}
      priority={priority}
      // A file can be written anew under its path.
      cachePolicy={isFile(link) || engine === RenderEngine.IMAGE ? 'none' : 'memory-disk'}
      {...heard}
    />
  );
});
CachedImage.displayName = 'CachedImage';
