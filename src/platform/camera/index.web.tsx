/**
 * The browser's own camera, or a played one: whatever picture is held before it, in a page as in tests.
 * Codes are read from either in the same way.
 */
import { createElement, useEffect, useImperativeHandle, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { files, writeContent } from '../files/index.web';
import { inBrowser } from '../host';
import { findCodes, type PicturePixels } from '../imageCodes/zxing';
import { hasBrowserCamera } from './browserCamera';
import { failures, getPlayed, news, type Played, type Scene } from './played';
import type { CameraPhoto, CameraViewProps, DescribeCamera, UseCameraDevice } from './types';

/** Time for the page to do something else between two pictures. */
const BETWEEN_PICTURES_MS = 60;

function usePlayed(): Played {
  const [current, setCurrent] = useState(getPlayed);
  useEffect(() => news.add(setCurrent), []);
  return current;
}

const PLAYED_DEVICE = { id: 'played', canFocus: true, hasLight: true, minZoom: 1, maxZoom: 10 };
const BROWSER_DEVICE = { id: 'browser', canFocus: false, hasLight: false, minZoom: 1, maxZoom: 1 };

export const useCameraDevice: UseCameraDevice = (side) => {
  const { hasCamera, scene } = usePlayed();
  const [isFound, setFound] = useState<boolean>();
  const isOwn = scene === undefined;
  useEffect(() => {
    if (isOwn) hasBrowserCamera().then(setFound, () => setFound(false));
  }, [isOwn]);
  const [device] = useState(() => ({ played: { ...PLAYED_DEVICE, side }, own: { ...BROWSER_DEVICE, side } }));
  if (!hasCamera) return null;
  if (!isOwn) return device.played;
  return isFound === undefined ? undefined : isFound ? device.own : null;
};

export const describeCamera: DescribeCamera = () => ({ isMultiCam: false, physicalDevices: [] });

async function readPixels(picture: HTMLVideoElement | HTMLImageElement, width: number, height: number) {
  const surface = new OffscreenCanvas(width, height).getContext('2d', { willReadFrequently: true });
  if (!surface) throw new Error('Nothing to draw on');
  surface.drawImage(picture, 0, 0);
  return surface.getImageData(0, 0, width, height);
}

/** What the camera sees at this moment; null for the dark. */
async function look(scene: Scene | undefined, video: HTMLVideoElement | null): Promise<PicturePixels | null> {
  if (typeof scene === 'string') {
    const picture = new Image();
    picture.crossOrigin = 'anonymous';
    picture.src = scene;
    await picture.decode();
    return readPixels(picture, picture.naturalWidth, picture.naturalHeight);
  }
  if (scene !== undefined) return scene;
  return video?.videoWidth ? readPixels(video, video.videoWidth, video.videoHeight) : null;
}

async function keepPhoto(picture: PicturePixels | null): Promise<CameraPhoto> {
  const { width, height } = picture ?? { width: 1080, height: 1440 };
  const path = `${files.temporaryPath}/photo-${Date.now()}.jpg`;
  let content = new Blob([]);
  if (inBrowser) {
    const canvas = new OffscreenCanvas(width, height);
    if (picture) canvas.getContext('2d')?.putImageData(new ImageData(picture.data, width, height), 0, 0);
    content = await canvas.convertToBlob({ type: 'image/jpeg', quality: 0.9 });
  }
  await writeContent(path, content);
  return { uri: `file://${path}`, width, height, shownTurn: 0 };
}

export function CameraView(props: CameraViewProps) {
  const { ref, isActive, codeFormats, style } = props;
  const latest = useRef(props);
  latest.current = props;
  const video = useRef<HTMLVideoElement>(null);
  const { scene } = usePlayed();
  const isOwn = scene === undefined;

  useEffect(() => failures.add((error) => latest.current.onError?.(error)), []);

  useEffect(() => {
    if (!isActive) return;
    let stream: MediaStream | undefined;
    let isWanted = true;
    const start = async () => {
      if (isOwn) {
        const facingMode = latest.current.device.side === 'back' ? 'environment' : 'user';
        stream = await navigator.mediaDevices.getUserMedia({ video: { facingMode, width: 1920, height: 1080 } });
        if (!isWanted) return stopStream();
        if (video.current) video.current.srcObject = stream;
      }
      latest.current.onReady?.();
      latest.current.onStarted?.();
      latest.current.onPreviewStarted?.();
    };
    const stopStream = () => {
      for (const track of stream?.getTracks() ?? []) track.stop();
    };
    start().catch((cause: Error) => isWanted && latest.current.onError?.(cause));
    return () => {
      isWanted = false;
      stopStream();
      latest.current.onPreviewStopped?.();
      latest.current.onStopped?.();
    };
  }, [isActive, isOwn]);

  useEffect(() => {
    if (!isActive || !codeFormats?.length) return;
    let timer: ReturnType<typeof setTimeout> | undefined;
    let isWanted = true;
    const goOn = async () => {
      try {
        const picture = await look(scene, video.current);
        const codes = picture ? await findCodes(picture, codeFormats) : [];
        if (isWanted && picture) latest.current.onCodes?.({ codes, picture });
      } catch (cause) {
        // The next picture would fail in the same way.
        if (isWanted) latest.current.onError?.(cause instanceof Error ? cause : new Error(String(cause)));
        return;
      }
      if (isWanted) timer = setTimeout(goOn, BETWEEN_PICTURES_MS);
    };
    void goOn();
    return () => {
      isWanted = false;
      clearTimeout(timer);
    };
  }, [isActive, codeFormats, scene]);

  useImperativeHandle(ref, () => ({
    focusAt: async () => undefined,
    takePhoto: async () => {
      latest.current.onShutter?.();
      return keepPhoto(await look(scene, video.current));
    },
  }));

  const filling = StyleSheet.flatten([StyleSheet.absoluteFill, styles.filling]);
  return (
    <View style={[styles.dark, style]}>
      {inBrowser && isOwn
        ? createElement('video', { ref: video, autoPlay: true, muted: true, playsInline: true, style: filling })
        : null}
      {inBrowser && typeof scene === 'string' ? createElement('img', { src: scene, alt: '', style: filling }) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  dark: { backgroundColor: '#000000', overflow: 'hidden' },
  // Not known to the phone's styles.
  filling: { width: '100%', height: '100%', objectFit: 'cover' } as object,
});
