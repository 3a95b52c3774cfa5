/** The code scanner: the camera's picture fills the screen, with marks that take hold of a code in it. */
import { useMemo, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { emitSystemEvent } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { useTranslation } from '@/core/i18n/useTranslation';
import { logger } from '@/core/log/logger';
import { useCameraDevice } from '@/platform/camera';
import type { CodeSighting } from '@/platform/camera/types';
import { useWindowSize } from '@/platform/windowSize';
import { CloseButton } from '@/shared/ui/buttons/CloseButton';
import { IconButton } from '@/shared/ui/buttons/IconButton';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { SoundName } from '@/shared/ui/sounds/catalogue';
import { ForcedTheme, useTheme } from '@/shared/ui/theme/ThemeProvider';
import { formatsOf, prepareDetectedBarcodes, readBarcodeTypes, selectBestBarcode, toDetectedBarcode } from '../codes';
import type { DetectedBarcode } from '../scanRecords';
import { LiveCamera } from './LiveCamera';
import { ScanPreviewTooltip, TopPlate } from './TopPlate';
import { type JudgeCode, useBarcodeDetection } from './useBarcodeDetection';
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

const log = logger('ScannerCore');

function Scanner(props: ScannerProps) {
  const { onSuccess, onError, onClose, description, enablePreview = false, onCodeDetected } = props;
  const { t } = useTranslation();
  const { colors, spacing } = useTheme();
  const insets = useSafeAreaInsets();
  const { width, height } = useWindowSize();
  const isLying = width > height;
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
          {description ? <OrvikText style={styles.text}>{description}</OrvikText> : null}
          <OrvikText color="secondary" style={styles.text}>
            {t('scan.noCamera.message')}
          </OrvikText>
          <OrvikButton title={t('buttons.openPhotos')} onPress={openImagePicker} />
        </View>
      ) : (
        <View
          pointerEvents="box-none"
          style={[styles.top, isLying && styles.topLying, { paddingTop: insets.top, paddingHorizontal: spacing.xl }]}
        >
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
          style={[
            styles.controls,
            isLying && [styles.controlsLying, { gap: spacing.xl, right: insets.right }],
            { padding: spacing.xl, paddingBottom: insets.bottom + spacing.xl },
          ]}
        >
          {isReady && device?.hasLight ? (
            <IconButton
              size="xl"
              icon={isLit ? { name: 'flashlight-on', color: 'info' } : { name: 'flashlight-off', color: 'primary' }}
              accessibilityLabel={t(isLit ? 'scan.torchOff' : 'scan.torchOn')}
              onPress={() => setLit(!isLit)}
            />
          ) : null}
          <View style={[styles.row, isLying && [styles.rowLying, { gap: spacing.xl }]]}>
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
  topLying: { height: '20%' },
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
  controlsLying: { top: 0, left: 'auto', height: 'auto', justifyContent: 'center' },
  row: { flexDirection: 'row', justifyContent: 'space-between', alignSelf: 'stretch', marginTop: 'auto' },
  rowLying: { flexDirection: 'column', alignItems: 'center', marginTop: 0 },
});
