import { useEffect, useImperativeHandle, useMemo, useRef, useState } from 'react';
import {
  Camera,
  type CameraRef,
  CommonResolutions,
  getCameraDevice,
  type CameraDevice as PhoneDevice,
  type Photo,
  VisionCamera,
} from 'react-native-vision-camera';
import { createBarcodeScannerOutput } from 'react-native-vision-camera-barcode-scanner';
import { toScannerFormat } from '../imageCodes/phoneScanner';
import { CLOSE_BY } from './lens';
import { CODE_PICTURES, toSighting } from './sighting';
import type { CameraDevice, CameraViewProps, DescribeCamera, UseCameraDevice } from './types';

/** What callers hold in their hands; the view finds its own device behind it. */
const phoneDevices = new WeakMap<CameraDevice, PhoneDevice>();

function describe(device: PhoneDevice, side: CameraDevice['side']): CameraDevice {
  const { id, supportsFocusMetering: canFocus, hasTorch: hasLight, minZoom, maxZoom } = device;
  const described = { id, side, canFocus, hasLight, minZoom, maxZoom };
  phoneDevices.set(described, device);
  return described;
}

const largestOf = (device: PhoneDevice | undefined, output: 'photo' | 'video') =>
  device?.getSupportedResolutions(output).sort((one, other) => other.width * other.height - one.width * one.height)[0];

export const describeCamera: DescribeCamera = (described) => {
  const device = phoneDevices.get(described);
  const [photo, video] = [largestOf(device, 'photo'), largestOf(device, 'video')];
  return {
    isMultiCam: device?.isVirtualDevice ?? false,
    physicalDevices: device?.physicalDevices.map(({ type }) => type) ?? [],
    ...(photo && { photoWidth: photo.width, photoHeight: photo.height }),
    ...(video && { videoWidth: video.width, videoHeight: video.height }),
  };
};

export const useCameraDevice: UseCameraDevice = (side) => {
  const [device, setDevice] = useState<CameraDevice | null>();
  useEffect(() => {
    let isWanted = true;
    const tell = (found: PhoneDevice | undefined) => isWanted && setDevice(found ? describe(found, side) : null);
    VisionCamera.createDeviceFactory().then(
      (factory) => tell(getCameraDevice(factory, side, CLOSE_BY)),
      () => tell(undefined),
    );
    return () => {
      isWanted = false;
    };
  }, [side]);
  // The other side's is no answer.
  return device?.side === side || device === null ? device : undefined;
};

/** The sensor lies on its side in a phone that is held upright, and its picture has to be turned. */
function standing(
  { width, height, orientation }: Pick<Photo, 'width' | 'height' | 'orientation'>,
  isPortrait: boolean,
) {
  const isUpright = orientation === 'right' || orientation === 'left';
  const turn = orientation === 'down' || orientation === 'left' ? -1 : 1;
  return {
    ...(isUpright ? { width: height, height: width } : { width, height }),
    shownTurn: isUpright === isPortrait ? 0 : turn,
  };
}

/** Android refuses a wish while the camera stands still, and one that a newer wish has overtaken. */
const REFUSED_WISH = /Camera is not active|OperationCanceled|being set/;

export function CameraView(props: CameraViewProps) {
  const { ref, device, isActive, isLit = false, zoom, codeFormats, takesPhotos = false, style } = props;
  const latest = useRef(props);
  latest.current = props;
  const camera = useRef<CameraRef>(null);
  const isPortrait = useRef(true);
  const [isRunning, setRunning] = useState(false);
  const tellError = (error: Error) => {
    if (!REFUSED_WISH.test(error.message)) props.onError?.(error);
  };

  const codes = useMemo(() => {
    if (!codeFormats?.length) return undefined;
    const output = createBarcodeScannerOutput({
      ...CODE_PICTURES,
      barcodeFormats: codeFormats.map(toScannerFormat),
      onBarcodeScanned: (found) => {
        const picture = output.currentResolution;
        if (picture) latest.current.onCodes?.(toSighting(found, picture, isPortrait.current));
      },
      onError: (error) => latest.current.onError?.(error),
    });
    return output;
  }, [codeFormats]);
  const photos = useMemo(
    () =>
      takesPhotos
        ? VisionCamera.createPhotoOutput({
            targetResolution: CommonResolutions.HIGHEST_4_3,
            containerFormat: 'jpeg',
            quality: 0.9,
            qualityPrioritization: 'quality',
          })
        : undefined,
    [takesPhotos],
  );
  const outputs = useMemo(() => [codes, photos].filter((output) => output !== undefined), [codes, photos]);

  useImperativeHandle(ref, () => ({
    focusAt: async (point) => camera.current?.focusTo(point),
    takePhoto: async ({ hasFlash }) => {
      if (!photos) throw new Error('The camera was not asked for photos');
      const photo = await photos.capturePhoto(
        { flashMode: hasFlash ? 'on' : 'off', enableShutterSound: true },
        { onWillCapturePhoto: () => latest.current.onShutter?.() },
      );
      try {
        return { uri: `file://${await photo.saveToTemporaryFileAsync()}`, ...standing(photo, isPortrait.current) };
      } finally {
        photo.dispose();
      }
    },
  }));

  const phoneDevice = phoneDevices.get(device);
  return (
    <Camera
      ref={camera}
      style={style}
      device={phoneDevice ?? device.side}
      isActive={isActive}
      outputs={outputs}
      // A camera that stands still forgets these, and one without a lamp or boost refuses even to turn it off.
      zoom={isRunning ? zoom : undefined}
      torchMode={isRunning && device.hasLight ? (isLit ? 'on' : 'off') : undefined}
      enableLowLightBoost={(isRunning && !isLit && phoneDevice?.supportsLowLightBoost) || undefined}
      // The boxes of codes would turn with a tilted phone, photos should.
      orientationSource={takesPhotos ? 'device' : 'interface'}
      onLayout={({ nativeEvent: { layout } }) => {
        isPortrait.current = layout.height >= layout.width;
      }}
      onConfigured={props.onReady}
      onStarted={() => {
        setRunning(true);
        props.onStarted?.();
      }}
      onStopped={() => {
        setRunning(false);
        props.onStopped?.();
      }}
      onPreviewStarted={props.onPreviewStarted}
      onPreviewStopped={props.onPreviewStopped}
      onError={tellError}
    />
  );
}
