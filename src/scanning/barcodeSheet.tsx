/** One code in a sheet, to be held to a reader. */
import { StyleSheet, View } from 'react-native';
import type { BarcodeType } from '@/core/barcodes/barcodeTypes';
import { useTranslation } from '@/core/i18n/useTranslation';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { ModalManager } from '@/shared/ui/modals/ModalManager';
import type { GivenToContent } from '@/shared/ui/modals/types';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { BarcodeRenderer } from './BarcodeRenderer';
import { QUIET_ZONE } from './drawing/barcodeSize';

interface ShownBarcode {
  readonly title?: string;
  readonly description?: string;
  readonly barcode: string;
  readonly barcodeType?: BarcodeType;
}

const CODE_SIZE = { width: 200, height: 200 };

function BarcodeContent({
  title,
  description,
  barcode,
  barcodeType = 'QRCODE',
  onClose,
}: ShownBarcode & Pick<GivenToContent, 'onClose'>) {
  const { t } = useTranslation();
  const { spacing, borderRadius } = useTheme();
  return (
    <View style={[styles.content, { gap: spacing.lg, padding: spacing.lg }]}>
      {title ? (
        <OrvikText size="title2" weight="bold" accessibilityRole="header" style={styles.text}>
          {title}
        </OrvikText>
      ) : null}
      {description ? (
        <OrvikText size="body1" color="secondary" style={styles.text}>
          {description}
        </OrvikText>
      ) : null}
      <BarcodeRenderer
        barcode={{ type: barcodeType, value: barcode }}
        fixedSize={CODE_SIZE}
        style={{ borderRadius: borderRadius.md }}
      />
      <OrvikButton size="lg" title={t('buttons.done')} onPress={onClose} style={styles.button} />
    </View>
  );
}

/** Resolves once the sheet has closed, in whatever way; at once where there is nobody to see it. */
export async function showBarcodeModal(shown: ShownBarcode): Promise<void> {
  if (!ModalManager.isAvailable()) return;
  await new Promise<void>((resolve, reject) => {
    ModalManager.showBottomSheet({
      component: BarcodeContent,
      contentScroll: false,
      props: shown,
      onClose: resolve,
    }).catch(reject);
  });
}

const styles = StyleSheet.create({
  content: { alignItems: 'center' },
  text: { textAlign: 'center' },
  /** As wide as the code's paper. */
  button: { minWidth: CODE_SIZE.width + 2 * QUIET_ZONE },
});
