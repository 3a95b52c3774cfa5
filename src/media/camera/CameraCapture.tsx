/** Takes one photo. What lies in the frame will lie in the editor's frame, in the same place. */
import { type ReactNode, useEffect, useMemo, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { GestureDetector, GestureHandlerRootView } from 'react-native-gesture-handler';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { crashReporter } from '@/core/crash/crashReporter';
import { useTranslation } from '@/core/i18n/useTranslation';
import { logger } from '@/core/log/logger';
import { PermissionFeature, PermissionStatus } from '@/core/permissions/vocabulary';
import type { PlainObject } from '@/core/util/objects';
import { useIsGone } from '@/core/util/useIsGone';
import { usePermission } from '@/data/hooks/permissions';
import { CameraView, describeCamera, useCameraDevice } from '@/platform/camera';
import type { CameraDevice, CameraHandle, CameraPhoto, CameraSide } from '@/platform/camera/types';
import { IconButton } from '@/shared/ui/buttons/IconButton';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { useCameraTouch, useFocusRing } from '@/shared/ui/camera/useCameraTouch';
import { Header } from '@/shared/ui/headers/Header';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { OVER_CONTENT } from '@/shared/ui/theme/layout';
import { DURATION_QUICK } from '@/shared/ui/theme/motion';
import { ForcedTheme, useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { CropFrame } from '../editor/ImageEditor';
import { readRatio } from '../geometry/crop';
import { CONTROLS_SIZE, useRoom } from '../geometry/room';
import { fitFrame } from '../geometry/scene';
import { deletePictures } from '../pictureFiles';

const log = logger('CameraCapture');
/** More than any phone's screen is long. */
const BEYOND = 2000;

/** How many cameras this process has opened. The system lends them one after the other, not always in time. */
let opened = 0;

interface Session {
  readonly seq: number;
  readonly device: CameraDevice;
}

const describe = ({ seq, device }: Session) => ({
  seq,
  position: device.side,
  deviceId: device.id,
  ...describeCamera(device),
});

/** A crash inside the system's camera says nothing of what it was at. */
const leaveTrace = (event: string, { seq, device }: Session, more: PlainObject = {}): void =>
  crashReporter.breadcrumb(`Camera ${event}`, { seq, side: device.side, deviceId: device.id, ...more }, 'state');

function reportFailure(cause: Error, session: Session): void {
  log.error('Camera runtime error', cause, { side: session.device.side });
  crashReporter.notify(cause, (report) => {
    report.context = '[CameraCapture]onError';
    report.metadata.camera = describe(session);
  });
}

export interface TakenPhoto extends CameraPhoto {
  readonly side: CameraSide;
}

interface CameraCaptureProps {
  /** Screen readers call the screen by it. */
  readonly title: string;
  readonly firstSide: CameraSide;
  /** Without one the whole picture counts. */
  readonly cropFrame?: CropFrame;
  readonly onPhoto: (photo: TakenPhoto) => void;
  readonly onFailure: (cause: unknown) => void;
  readonly onClose: () => void;
}

export const CameraCapture = (props: CameraCaptureProps) => (
  <ForcedTheme mode="dark">
    <Capture {...props} />
  </ForcedTheme>
);

function Capture({ firstSide, cropFrame, onPhoto, onFailure, onClose }: CameraCaptureProps) {
  const { t } = useTranslation();
  const { colors, spacing } = useTheme();
  const insets = useSafeAreaInsets();
  const [side, setSide] = useState(firstSide);
  const device = useCameraDevice(side);
  const [seq] = useState(() => {
    opened += 1;
    return opened;
  });
  // Who opens the camera asks first. The person may have taken it back since.
  const { isGranted, status } = usePermission(PermissionFeature.CAMERA);
  const isRefused = !isGranted && status !== PermissionStatus.UNKNOWN;
  const feature = t('permissions.features.camera');
  const close = () => {
    if (device) leaveTrace('close requested', { seq, device });
    onClose();
  };
  return (
    <GestureHandlerRootView
      style={[styles.screen, { backgroundColor: colors.background.primary }]}
      accessibilityViewIsModal
    >
      <View pointerEvents="box-none" style={[OVER_CONTENT, { right: insets.right }]}>
        <Header kind="over" onLeave={close} containerStyle={styles.clear} />
      </View>
      {device && !isRefused ? (
        <LiveCamera
          key={side}
          device={device}
          seq={seq}
          frame={cropFrame ? <FrameGuide cropFrame={cropFrame} /> : null}
          onPhoto={(photo) => onPhoto({ ...photo, side })}
          onFailure={onFailure}
          onSwitch={() => setSide(side === 'back' ? 'front' : 'back')}
        />
      ) : null}
      {isRefused || device === null ? (
        <View style={[styles.nothing, { padding: spacing.xl, gap: spacing.md }]}>
          <OrvikText size="title2" weight="bold" accessibilityRole="header" style={styles.text}>
            {isRefused ? t('permissions.required', { feature }) : t('scan.noCamera.title')}
          </OrvikText>
          {isRefused ? (
            <OrvikText color="secondary" style={styles.text}>
              {t('permissions.cameraScanMessage')}
            </OrvikText>
          ) : null}
        </View>
      ) : null}
    </GestureHandlerRootView>
  );
}

/** Dims what the editor's frame will leave out. */
function FrameGuide({ cropFrame }: { readonly cropFrame: CropFrame }) {
  const room = useRoom();
  const { width, height } = fitFrame(readRatio(cropFrame.aspectRatio), room);
  const place = {
    left: room.middle.x - width / 2 - BEYOND,
    top: room.middle.y - height / 2 - BEYOND,
    width: width + 2 * BEYOND,
    height: height + 2 * BEYOND,
    borderRadius: cropFrame.shape === 'circle' ? BEYOND + width / 2 : 0,
  };
  return (
    <View pointerEvents="none" style={styles.guide}>
      <View testID="frame-guide" style={[styles.dim, place]} />
    </View>
  );
}

interface LiveCameraProps extends Session {
  readonly frame: ReactNode;
  readonly onPhoto: (photo: CameraPhoto) => void;
  readonly onFailure: (cause: unknown) => void;
  readonly onSwitch: () => void;
}

function LiveCamera({ device, seq, frame, onPhoto, onFailure, onSwitch }: LiveCameraProps) {
  const { t } = useTranslation();
  const { spacing, size, colors } = useTheme();
  const insets = useSafeAreaInsets();
  const { hasControlsBeside } = useRoom();
  const camera = useRef<CameraHandle>(null);
  const isGone = useIsGone();
  const [hasFlash, setFlash] = useState(false);
  const [stage, setStage] = useState<'live' | 'taking' | 'taken'>('live');
  const { ring, show } = useFocusRing();
  const shutter = useSharedValue(0);
  const dark = useAnimatedStyle(() => ({ opacity: shutter.value }));

  const session = useMemo(() => ({ seq, device }), [seq, device]);
  const trace = (event: string) => () => leaveTrace(event, session);
  useEffect(() => {
    leaveTrace('mount', session);
    leaveTrace('device resolved', session, describe(session));
    return () => leaveTrace('unmount', session);
  }, [session]);

  const tap = useRef<(x: number, y: number) => void>(() => undefined);
  tap.current = (x, y) => {
    if (!device.canFocus || stage !== 'live') return;
    show(x, y);
    camera.current?.focusAt({ x, y }).catch(() => undefined);
  };
  const [onTap] = useState(() => (x: number, y: number) => tap.current(x, y));
  const { gesture, zoom } = useCameraTouch(device, onTap);

  const take = async () => {
    if (!camera.current) return;
    setStage('taking');
    try {
      const photo = await camera.current.takePhoto({ hasFlash });
      if (isGone()) return await deletePictures(photo.uri);
      setStage('taken');
      onPhoto(photo);
    } catch (cause) {
      log.error('No photo', cause);
      shutter.value = 0;
      if (isGone()) return;
      setStage('live');
      onFailure(cause);
    }
  };

  return (
    <>
      <GestureDetector gesture={gesture}>
        <View style={StyleSheet.absoluteFill}>
          <CameraView
            ref={camera}
            device={device}
            isActive={stage !== 'taken'}
            isLit={hasFlash}
            zoom={zoom}
            takesPhotos
            onShutter={() => {
              shutter.value = withTiming(1, { duration: DURATION_QUICK });
            }}
            onReady={trace('initialized')}
            onStarted={trace('session started')}
            onStopped={trace('session stopped')}
            onPreviewStarted={trace('preview started')}
            onPreviewStopped={trace('preview stopped')}
            onError={(cause) => reportFailure(cause, session)}
            style={StyleSheet.absoluteFill}
          />
          <Animated.View pointerEvents="none" style={[StyleSheet.absoluteFill, styles.dark, dark]} />
          {frame}
          {ring}
        </View>
      </GestureDetector>
      {stage === 'live' ? (
        <View
          pointerEvents="box-none"
          style={[
            styles.controls,
            hasControlsBeside
              ? [styles.beside, { width: CONTROLS_SIZE, right: insets.right, paddingTop: size.headerBar }]
              : [styles.below, { bottom: insets.bottom + spacing.xl, gap: size.m48 }],
          ]}
        >
          {device.hasLight ? (
            <IconButton
              size={size.m48}
              icon={hasFlash ? { name: 'flashlight-on', color: 'info' } : { name: 'flashlight-off', color: 'primary' }}
              accessibilityLabel={t(hasFlash ? 'imageEditor.flashOff' : 'imageEditor.flashOn')}
              onPress={() => setFlash(!hasFlash)}
            />
          ) : (
            <View style={{ width: size.m48 }} />
          )}
          <OrvikButton
            variant="outline"
            accessibilityLabel={t('imageEditor.take')}
            onPress={take}
            style={[styles.trigger, { width: size.m72, height: size.m72, borderRadius: size.m72 / 2 }]}
          >
            <View style={[styles.disc, { width: size.m56, height: size.m56, borderRadius: size.m56 / 2 }]} />
          </OrvikButton>
          <IconButton
            size={size.m48}
            icon={{ name: 'cached', type: 'material', color: 'primary' }}
            accessibilityLabel={t('imageEditor.otherCamera')}
            onPress={onSwitch}
            style={{ backgroundColor: colors.background.secondary }}
          />
        </View>
      ) : null}
    </>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, alignSelf: 'stretch' },
  nothing: { flex: 1, justifyContent: 'center' },
  text: { textAlign: 'center' },
  clear: { backgroundColor: 'transparent' },
  guide: { ...StyleSheet.absoluteFill, overflow: 'hidden' },
  dim: { position: 'absolute', borderWidth: BEYOND, borderColor: 'rgba(0, 0, 0, 0.5)' },
  dark: { backgroundColor: '#000000' },
  controls: { position: 'absolute', alignItems: 'center' },
  below: { left: 0, right: 0, flexDirection: 'row', justifyContent: 'center' },
  beside: { top: 0, bottom: 0, flexDirection: 'column-reverse', justifyContent: 'space-evenly' },
  trigger: {
    borderWidth: 4,
    borderColor: '#FFFFFF',
    padding: 0,
    minWidth: 0,
    paddingHorizontal: 0,
    paddingVertical: 0,
  },
  disc: { backgroundColor: '#FFFFFF' },
});
