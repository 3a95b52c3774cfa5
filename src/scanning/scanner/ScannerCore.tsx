/** The code scanner: the camera's picture fills the screen, with marks that take hold of a code in it. */
import { useEffect, useMemo, useRef, useState } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import Animated, {
  FadeIn,
  FadeOut,
  useAnimatedStyle,
  useDerivedValue,
  useSharedValue,
  withDelay,
  withSequence,
  withTiming,
} from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { scheduleOnRN } from 'react-native-worklets';
import { emitSystemEvent } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { useTranslation } from '@/core/i18n/useTranslation';
import { logger } from '@/core/log/logger';
import { delay } from '@/core/util/timing';
import { useIsGone } from '@/core/util/useIsGone';
import { CameraView, useCameraDevice } from '@/platform/camera';
import type { CameraDevice, CameraHandle, CodeSighting } from '@/platform/camera/types';
import { CloseButton } from '@/shared/ui/buttons/CloseButton';
import { IconButton } from '@/shared/ui/buttons/IconButton';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { OrvikLoading } from '@/shared/ui/primitives/OrvikLoading';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { SoundName } from '@/shared/ui/sounds/catalogue';
import { applyOpacity } from '@/shared/ui/theme/colors';
import { DURATION_FAST, DURATION_STANDARD } from '@/shared/ui/theme/motion';
import { ForcedTheme, useTheme } from '@/shared/ui/theme/ThemeProvider';
import { formatsOf, prepareDetectedBarcodes, readBarcodeTypes, selectBestBarcode, toDetectedBarcode } from '../codes';
import type { DetectedBarcode } from '../scanRecords';
import { ScanFrame } from './ScanFrame';
import { type JudgeCode, type ScanPreviewAction, useBarcodeDetection } from './useBarcodeDetection';
import { useImageScanner } from './useImageScanner';
import { useOrvikCodeDecoder } from './useOrvikCodeDecoder';
import { useScannerPermission } from './useScannerPermission';

export interface ScanWishes {
  /** Names of the types that count; all that the camera can read unless given. */
  readonly barcodeTypes?: readonly string[];
  /** They win where several codes are in sight. */
  readonly preferredTypes?: readonly string[];
  /** What to do, at the top of the picture. */
  readonly description?: string;
  /** A code waits for a tap before it counts. */
  readonly enablePreview?: boolean;
  readonly onCodeDetected?: JudgeCode;
}

interface ScannerProps extends ScanWishes {
  /** Screen readers call the scanner by it. */
  readonly title?: string;
  readonly onSuccess: (code: DetectedBarcode) => void;
  readonly onError: (cause: unknown) => void;
  readonly onClose: () => void;
}

const GREATEST_ZOOM = 8;
const RING = 80;
const RING_SHOWN_MS = 800;
const FOCUSED_AFTER_MS = 500;
/** Most codes are known at once: a sign of work would only flash. */
const WORK_SHOWN_AFTER_MS = 600;

const log = logger('ScannerCore');

/** Pinching zooms, within what the camera can do, and a tap sharpens the picture there. */
function useCameraTouch(device: CameraDevice, onTap: (x: number, y: number) => void) {
  const [least, greatest] = [Math.max(1, device.minZoom), Math.min(device.maxZoom, GREATEST_ZOOM)];
  const factor = useSharedValue(least);
  const before = useSharedValue(least);
  /** The camera takes its time for each change. */
  const zoom = useDerivedValue(() => Math.round(factor.value * 10) / 10);
  const gesture = useMemo(() => {
    const pinch = Gesture.Pinch()
      .onStart(() => {
        before.value = factor.value;
      })
      .onUpdate(({ scale }) => {
        factor.value = Math.min(greatest, Math.max(least, before.value * scale));
      });
    const tap = Gesture.Tap().onEnd(({ x, y }, isTap) => {
      if (isTap) scheduleOnRN(onTap, x, y);
    });
    return Gesture.Race(pinch, tap);
  }, [before, factor, greatest, least, onTap]);
  return { gesture, zoom };
}

function useFocusRing() {
  const theme = useTheme();
  const centre = useSharedValue({ x: 0, y: 0 });
  const level = useSharedValue(0);
  const style = useAnimatedStyle(() => ({
    opacity: level.value,
    transform: [{ translateX: centre.value.x - RING / 2 }, { translateY: centre.value.y - RING / 2 }],
  }));
  const show = (x: number, y: number) => {
    const fade = { duration: DURATION_FAST };
    centre.set({ x, y });
    level.set(withSequence(withTiming(1, fade), withDelay(RING_SHOWN_MS, withTiming(0, fade))));
  };
  const ring = (
    <Animated.View pointerEvents="none" style={[styles.ring, { borderColor: theme.colors.primary.main }, style]} />
  );
  return { ring, show };
}

function ScanPreviewTooltip({ action }: { readonly action: ScanPreviewAction }) {
  const { t } = useTranslation();
  const { codeValue } = action.data;
  return (
    <Animated.View entering={FadeIn.duration(DURATION_STANDARD)} exiting={FadeOut.duration(DURATION_FAST)}>
      <OrvikButton
        size="xl"
        subtitle={t('scan.detected')}
        title={codeValue}
        accessibilityLabel={`${t('scan.detected')} ${codeValue ?? ''}`}
        onPress={action.onConfirm}
      />
    </Animated.View>
  );
}

/** Answers in the person's words what is to be done, and whether something is under way. */
function TopPlate({ text, isBusy }: { readonly text: string; readonly isBusy: boolean }) {
  const { colors, spacing, borderRadius } = useTheme();
  const [isSlow, setSlow] = useState(false);
  useEffect(() => {
    if (!isBusy) return setSlow(false);
    const timer = setTimeout(() => setSlow(true), WORK_SHOWN_AFTER_MS);
    return () => clearTimeout(timer);
  }, [isBusy]);
  const background = applyOpacity(colors.background.primary, 0.7);
  const place = { gap: spacing.sm, paddingHorizontal: spacing.lg, paddingVertical: spacing.md };
  return (
    <View style={[styles.plate, place, { backgroundColor: background, borderRadius: borderRadius.lg }]}>
      {isSlow ? <OrvikLoading size="xxs" /> : null}
      <OrvikText size="body2" color="primary" style={styles.text}>
        {text}
      </OrvikText>
    </View>
  );
}

interface LiveCameraProps extends Omit<ScannerProps, 'onSuccess' | 'onError' | 'onClose' | 'barcodeTypes'> {
  readonly device: CameraDevice;
  readonly detection: ReturnType<typeof useBarcodeDetection>;
  readonly formats: ReturnType<typeof formatsOf>;
  readonly onCodes: (sighting: CodeSighting) => void;
  readonly onCameraError: () => void;
  readonly isLit: boolean;
}

function LiveCamera({ device, detection, formats, onCodes, onCameraError, isLit }: LiveCameraProps) {
  const { detectedFrame, preview, dismissPreview, pause, resume, isBusy } = detection;
  const camera = useRef<CameraHandle>(null);
  const isGone = useIsGone();
  const { width, height } = useWindowDimensions();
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

function Scanner(props: ScannerProps) {
  const { onSuccess, onError, onClose, description, enablePreview = false, onCodeDetected } = props;
  const { t } = useTranslation();
  const { colors, spacing } = useTheme();
  const insets = useSafeAreaInsets();
  const [isLit, setLit] = useState(false);
  const device = useCameraDevice('back');
  const wishes = useMemo(
    () => ({
      barcodeTypes: readBarcodeTypes(props.barcodeTypes),
      preferredTypes: readBarcodeTypes(props.preferredTypes),
    }),
    [props.barcodeTypes, props.preferredTypes],
  );
  const formats = useMemo(() => formatsOf(wishes.barcodeTypes), [wishes]);

  const fail = (cause: unknown) => {
    log.error('The scan failed', cause);
    onError(cause);
  };
  const decodeOrvikCode = useOrvikCodeDecoder();
  const detection = useBarcodeDetection({
    onCodeDetected,
    enablePreview,
    decodeOrvikCode,
    onSuccess: (code) => {
      emitSystemEvent(Events.UI_PLAY_SOUND, { sound: SoundName.SCAN, reason: 'scanner_capture_success' });
      onSuccess(code);
    },
    onError: fail,
  });
  const { handleCodeDetected, preview, isBusy, isPaused, pause, resume } = detection;
  const openImagePicker = useImageScanner({
    ...wishes,
    onBarcodeDetected: (code) => handleCodeDetected(code, 'image'),
    onError: fail,
    onCancel: device ? undefined : onClose,
    pause,
    resume,
  });
  const { isReady, handleCameraError } = useScannerPermission({ onClose, openImagePicker });

  const isWithoutCamera = isReady === true && device === null;
  const choose = useRef(openImagePicker);
  choose.current = openImagePicker;
  useEffect(() => {
    if (isWithoutCamera) void choose.current();
  }, [isWithoutCamera]);

  const look = ({ codes, picture }: CodeSighting) => {
    if (isPaused.current) return;
    const seen = codes.map((code) => ({
      ...toDetectedBarcode(code),
      frame: { ...code.box, cameraFrame: { width: picture.width, height: picture.height } },
      cornerPoints: code.corners,
    }));
    const code = selectBestBarcode(prepareDetectedBarcodes(seen, wishes), wishes.preferredTypes);
    if (code) void handleCodeDetected(code, 'camera');
  };

  const photoButton = (
    <IconButton
      icon={{ name: 'picture', color: 'primary' }}
      accessibilityLabel={t('scan.usePhoto')}
      disabled={isBusy}
      onPress={openImagePicker}
    />
  );
  return (
    <View style={[styles.screen, { backgroundColor: colors.background.primary }]} accessibilityViewIsModal>
      {isReady && device ? (
        <LiveCamera {...{ device, detection, formats, isLit }} onCodes={look} onCameraError={handleCameraError} />
      ) : null}
      {isWithoutCamera ? (
        <View style={[styles.nothing, { gap: spacing.md, padding: spacing.xl }]}>
          <OrvikText size="title2" weight="bold" accessibilityRole="header" style={styles.text}>
            {t('scan.noCamera.title')}
          </OrvikText>
          <OrvikText color="secondary" style={styles.text}>
            {t('scan.noCamera.message')}
          </OrvikText>
          <OrvikButton title={t('buttons.openPhotos')} onPress={openImagePicker} />
        </View>
      ) : (
        <View pointerEvents="box-none" style={[styles.top, { paddingTop: insets.top, paddingHorizontal: spacing.xl }]}>
          {preview ? (
            <ScanPreviewTooltip action={preview} />
          ) : (
            <TopPlate text={description ?? t('scan.description')} isBusy={isBusy} />
          )}
        </View>
      )}
      {preview ? null : (
        <View
          pointerEvents="box-none"
          style={[styles.controls, { padding: spacing.xl, paddingBottom: insets.bottom + spacing.xl }]}
        >
          {isReady && device?.hasLight ? (
            <IconButton
              size="xl"
              icon={isLit ? { name: 'flashlight-on', color: 'info' } : { name: 'flashlight-off', color: 'primary' }}
              accessibilityLabel={t(isLit ? 'scan.torchOff' : 'scan.torchOn')}
              onPress={() => setLit(!isLit)}
            />
          ) : null}
          <View style={styles.row}>
            {photoButton}
            <CloseButton size="md" icon={{ color: 'primary' }} onPress={onClose} />
          </View>
        </View>
      )}
    </View>
  );
}

export const ScannerCore = (props: ScannerProps) => (
  <ForcedTheme mode="dark">
    <Scanner {...props} />
  </ForcedTheme>
);

const styles = StyleSheet.create({
  screen: { flex: 1, alignSelf: 'stretch' },
  top: {
    position: 'absolute',
    top: 0,
    left: 0,
    right: 0,
    height: '30%',
    alignItems: 'center',
    justifyContent: 'center',
  },
  plate: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', maxWidth: 480 },
  text: { textAlign: 'center', flexShrink: 1 },
  nothing: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  controls: {
    position: 'absolute',
    bottom: 0,
    left: 0,
    right: 0,
    height: '30%',
    alignItems: 'center',
    justifyContent: 'space-between',
  },
  row: { flexDirection: 'row', justifyContent: 'space-between', alignSelf: 'stretch', marginTop: 'auto' },
  ring: { position: 'absolute', left: 0, top: 0, width: RING, height: RING, borderRadius: RING / 2, borderWidth: 2 },
});
