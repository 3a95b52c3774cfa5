/** The camera's picture with the marks that look for a code in it. */
import { useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { GestureDetector } from 'react-native-gesture-handler';
import { delay } from '@/core/util/timing';
import { useIsGone } from '@/core/util/useIsGone';
import { CameraView } from '@/platform/camera';
import type { CameraDevice, CameraHandle, CodeSighting } from '@/platform/camera/types';
import type { CodeFormat } from '@/platform/imageCodes/types';
import { useWindowSize } from '@/platform/windowSize';
import { useCameraTouch, useFocusRing } from '@/shared/ui/camera/useCameraTouch';
import { ScanFrame } from './ScanFrame';
import type { useBarcodeDetection } from './useBarcodeDetection';

const FOCUSED_AFTER_MS = 500;

interface LiveCameraProps {
  readonly device: CameraDevice;
  readonly detection: ReturnType<typeof useBarcodeDetection>;
  readonly formats: readonly CodeFormat[];
  readonly onCodes: (sighting: CodeSighting) => void;
  readonly onCameraError: () => void;
  readonly isLit: boolean;
}

export function LiveCamera({ device, detection, formats, onCodes, onCameraError, isLit }: LiveCameraProps) {
  const { detectedFrame, preview, dismissPreview, pause, resume, isBusy } = detection;
  const camera = useRef<CameraHandle>(null);
  const isGone = useIsGone();
  const { width, height } = useWindowSize();
  const [layout, setLayout] = useState({ width, height });
  const { ring, show } = useFocusRing();

  const tap = useRef<(x: number, y: number) => void>(() => undefined);
  tap.current = async (x, y) => {
    if (preview) return dismissPreview();
    if (!device.canFocus || isBusy) return;
    pause();
    show(x, y);
    await camera.current?.focusAt({ x, y }).then(
      () => delay(FOCUSED_AFTER_MS),
      () => undefined,
    );
    if (!isGone()) resume();
  };
  const [onTap] = useState(() => (x: number, y: number) => tap.current(x, y));
  const { gesture, zoom } = useCameraTouch(device, onTap);

  return (
    <GestureDetector gesture={gesture}>
      <View
        style={StyleSheet.absoluteFill}
        onLayout={({ nativeEvent }) => {
          const { width: w, height: h } = nativeEvent.layout;
          setLayout((known) => (known.width === w && known.height === h ? known : { width: w, height: h }));
        }}
      >
        <CameraView
          ref={camera}
          device={device}
          isActive={!detectedFrame && !preview}
          isLit={isLit}
          zoom={zoom}
          codeFormats={formats}
          onCodes={onCodes}
          onError={onCameraError}
          style={StyleSheet.absoluteFill}
        />
        <ScanFrame detectedFrame={detectedFrame} cameraLayout={layout} />
        {ring}
      </View>
    </GestureDetector>
  );
}
