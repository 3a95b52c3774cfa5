/** A code as tills read it: black on white in every theme, with calm around it. */
import { memo, useEffect, useRef, useState } from 'react';
import { PixelRatio, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { SvgXml } from 'react-native-svg';
import { useTranslation } from '@/core/i18n/useTranslation';
import { clock } from '@/platform/clock';
import { ownColors } from '@/platform/ownColors';
import { fitToPixels, getBarcodeSize, getQuietZone, QUIET_ZONE } from './drawing/barcodeSize';
import { type Barcode, type Drawing, drawBarcode } from './drawing/drawBarcode';

interface Size {
  readonly width: number;
  readonly height: number;
}

interface BarcodeRendererProps {
  readonly barcode: Barcode;
  /** Of the code itself. */
  readonly fixedSize?: Size;
  /** Of the card that the code stands on, for a code without a size of its own. */
  readonly containerSize?: Size;
  /** No number stands below the code, which leaves more room for a square one. */
  readonly hideNumber?: boolean;
  readonly style?: StyleProp<ViewStyle>;
  /** Of the ink. Tills need the black that it is without one. */
  readonly color?: string;
  /** The code can be read now. */
  readonly onReady?: () => void;
  /** The value is none of its type. */
  readonly onError?: (error: unknown) => void;
}

const NO_SIZE: Size = { width: 0, height: 0 };

function useDrawing(
  { type, value }: Barcode,
  color?: string,
  onReady?: () => void,
  onError?: (error: unknown) => void,
) {
  const [drawing, setDrawing] = useState<Drawing | null>(null);
  const listeners = useRef({ onReady, onError });
  useEffect(() => {
    listeners.current = { onReady, onError };
  });

  useEffect(() => {
    if (!value) return;
    let isWanted = true;
    const draw = async () => {
      try {
        const drawn = await drawBarcode({ type, value }, color);
        if (isWanted) setDrawing(drawn);
      } catch (cause) {
        if (!isWanted) return;
        setDrawing(null);
        listeners.current.onError?.(cause);
      }
    };
    // The card comes first: drawing a large code takes longer than a frame.
    let cancel = clock.nextFrame(() => {
      cancel = clock.nextFrame(() => void draw());
    });
    return () => {
      isWanted = false;
      cancel();
    };
  }, [type, value, color]);

  useEffect(() => {
    if (drawing) listeners.current.onReady?.();
  }, [drawing]);
  return value ? drawing : null;
}

export const BarcodeRenderer = memo(function BarcodeRenderer({
  barcode,
  fixedSize,
  containerSize = NO_SIZE,
  hideNumber = false,
  style,
  color,
  onReady,
  onError,
}: BarcodeRendererProps) {
  const { t } = useTranslation();
  const drawing = useDrawing(barcode, color, onReady, onError);
  const size = fixedSize ?? getBarcodeSize(barcode.type, containerSize, hideNumber);
  const onCard = { width: containerSize.width, paddingVertical: getQuietZone(containerSize) };
  return (
    <View
      accessible
      accessibilityRole="image"
      accessibilityLabel={t('card.code')}
      style={[styles.paper, !fixedSize && onCard, style]}
    >
      <View style={[styles.code, size]}>
        {drawing && (
          <SvgXml
            xml={drawing.svg}
            width={fitToPixels(size.width, drawing.columns, PixelRatio.get())}
            height={size.height}
          />
        )}
      </View>
    </View>
  );
});
BarcodeRenderer.displayName = 'BarcodeRenderer';

const styles = StyleSheet.create({
  code: { alignItems: 'center' },
  paper: { padding: QUIET_ZONE, backgroundColor: '#FFFFFF', alignItems: 'center', ...ownColors },
});
