/** One code in a sheet, to be held to a reader. */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { BarcodeType } from '@/core/barcodes/barcodeTypes';
import { useTranslation } from '@/core/i18n/useTranslation';
import { useWindowSize } from '@/platform/windowSize';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { ModalManager } from '@/shared/ui/modals/ModalManager';
import { SheetContent } from '@/shared/ui/modals/SheetContent';
import type { GivenToContent } from '@/shared/ui/modals/types';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import type { Spoken } from '@/shared/ui/primitives/Speaker';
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
const PAPER_SIDE = CODE_SIZE.width + 2 * QUIET_ZONE;
const MOST_LINES = 8;

function BarcodeContent({
  title,
  description,
  barcode,
  barcodeType = 'QRCODE',
  onClose,
  safeAreaBottomInset,
}: ShownBarcode & Pick<GivenToContent, 'onClose' | 'safeAreaBottomInset'>) {
  const { t } = useTranslation();
  const { spacing, borderRadius } = useTheme();
  const [isUnfit, setUnfit] = useState(false);
  const { width, height } = useWindowSize();
  const isLying = width > height;
  const code = isUnfit ? (
    // No code of this type can say it, but somebody can type it in.
    <View style={[styles.paper, { borderRadius: borderRadius.md }]}>
      <OrvikText selectable numberOfLines={MOST_LINES} style={[styles.text, styles.ink]}>
        {barcode}
      </OrvikText>
    </View>
  ) : (
    <BarcodeRenderer
      barcode={{ type: barcodeType, value: barcode }}
      fixedSize={CODE_SIZE}
      style={{ borderRadius: borderRadius.md }}
      onError={() => setUnfit(true)}
    />
  );
  return (
    <View style={isLying && [styles.lying, { paddingLeft: spacing.xl }]}>
      {isLying ? code : null}
      <View style={isLying && styles.words}>
        <SheetContent title={title} message={description} safeAreaBottomInset={safeAreaBottomInset} onClose={null}>
          {isLying ? null : <View style={styles.code}>{code}</View>}
          <OrvikButton size="lg" title={t('buttons.done')} onPress={onClose} />
        </SheetContent>
      </View>
    </View>
  );
}

/** Resolves once the sheet has closed, in whatever way; at once where there is nobody to see it. */
export async function showBarcodeModal({ speaker, ...shown }: ShownBarcode & Spoken): Promise<void> {
  if (!ModalManager.isAvailable()) return;
  await new Promise<void>((resolve, reject) => {
    ModalManager.showBottomSheet({
      component: BarcodeContent,
      speaker,
      contentScroll: false,
      props: shown,
      onClose: resolve,
    }).catch(reject);
  });
}

const styles = StyleSheet.create({
  code: { alignItems: 'center' },
  lying: { flexDirection: 'row', alignItems: 'flex-start' },
  words: { flex: 1 },
  text: { textAlign: 'center' },
  paper: {
    width: PAPER_SIDE,
    height: PAPER_SIDE,
    padding: QUIET_ZONE,
    justifyContent: 'center',
    backgroundColor: '#FFFFFF',
  },
  ink: { color: '#000000' },
});
