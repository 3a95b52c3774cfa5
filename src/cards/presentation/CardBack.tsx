/** The back of a card: its code for the till, its number, and how long it has been and will be of use. */
import { memo, useState } from 'react';
import { type GestureResponderEvent, Pressable, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import type { Size } from '@/cards/cardGeometry';
import type { CardFaceBack, CardRenderData } from '@/cards/face/types';
import { isSquareBarcode } from '@/core/barcodes/barcodeTypes';
import { feel } from '@/core/events/feel';
import { listTexts } from '@/core/i18n/translate';
import { useTranslation } from '@/core/i18n/useTranslation';
import { ownColors } from '@/platform/ownColors';
import { BarcodeRenderer } from '@/scanning/BarcodeRenderer';
import { IconButton } from '@/shared/ui/buttons/IconButton';
import { copyWithToast } from '@/shared/ui/overlays/toasts';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { ForcedTheme, useTheme } from '@/shared/ui/theme/ThemeProvider';

interface CardBackProps {
  readonly data: Pick<CardRenderData, 'back'>;
  readonly containerSize: Size;
  readonly containerStyle?: StyleProp<ViewStyle>;
  readonly onBarcodeReady?: () => void;
  /** A tap on the number, which otherwise would be lost to the card. */
  readonly onPress?: (event: GestureResponderEvent) => void;
}

/** What is longer is no number that anybody reads out, but the content of a square code. */
const LONGEST_NUMBER = 30;

export const getPrintedNumber = ({ number }: Partial<CardFaceBack> = {}): string | undefined =>
  number && number.length <= LONGEST_NUMBER ? number : undefined;

interface PartProps {
  readonly back: CardFaceBack;
  readonly size: Size;
}

function Code({ back, size, hideNumber, onReady }: PartProps & { hideNumber: boolean; onReady?: () => void }) {
  const { colors } = useTheme();
  const { barcode } = back;
  const [failedValue, setFailedValue] = useState<string>();
  if (!barcode?.value || barcode.value === failedValue) {
    const stripe = { marginTop: size.height * 0.15, height: size.height * 0.24 };
    return <View style={[stripe, { backgroundColor: colors.background.tertiary }]} />;
  }
  return (
    <BarcodeRenderer
      barcode={barcode}
      containerSize={size}
      hideNumber={hideNumber}
      onReady={onReady}
      onError={() => setFailedValue(barcode.value)}
    />
  );
}

function copy(number: string, name: string): void {
  feel('impactMedium');
  void copyWithToast(number, name);
}

/** Of the card's height. A square code leaves little room below it. */
const NUMBER_SIZE = { underBars: 0.12, underSquare: 0.075 };

/** Of the card's height, too: the button that copies the number stands beside it. */
const COPY_SIZE = 0.16;

interface NumberRowProps extends PartProps {
  readonly number: string;
  readonly onPress?: CardBackProps['onPress'];
}

function NumberRow({ number, back, size, onPress }: NumberRowProps) {
  const { t } = useTranslation();
  const { spacing } = useTheme();
  const name = t('card.number');
  const isUnderSquare = isSquareBarcode(back.barcode?.type);
  const share = isUnderSquare ? NUMBER_SIZE.underSquare : NUMBER_SIZE.underBars;
  const diameter = size.height * COPY_SIZE;
  return (
    <View style={[styles.number, isUnderSquare && { marginTop: -spacing.sm }]}>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={`${name} ${number}`}
        accessibilityHint={t('card.turnHint')}
        onPress={onPress}
        onLongPress={() => copy(number, name)}
        style={[styles.number, { paddingHorizontal: spacing.sm + diameter }]}
      >
        <OrvikText
          numberOfLines={1}
          adjustsFontSizeToFit
          minimumFontScale={0.4}
          allowFontScaling={false}
          style={{ fontSize: size.height * share, textAlign: 'center', fontVariant: ['tabular-nums'] }}
        >
          {number}
        </OrvikText>
      </Pressable>
      <View style={[styles.copy, { right: spacing.xs }]}>
        <IconButton
          variant="clear"
          color="tertiary"
          icon={{ name: 'content_copy', type: 'material' }}
          size={diameter}
          accessibilityLabel={listTexts(t('buttons.copy'), name)}
          onPress={() => copy(number, name)}
        />
      </View>
    </View>
  );
}

function Dates({ back, size }: PartProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const { joinDate, expireDate, isExpired, managed } = back;
  if (!joinDate && !expireDate) return null;
  const joined = t('card.join').toLocaleLowerCase();
  const expires = t(isExpired ? 'card.expired' : 'card.expire').toLocaleLowerCase();
  // A date without its end is worse than a small one. Beside each other both have room by their
  // length, and so the same size.
  const lineOf = (text: string, textAlign: 'left' | 'right') => ({
    numberOfLines: 1,
    adjustsFontSizeToFit: true,
    minimumFontScale: 0.6,
    allowFontScaling: false,
    style: [{ fontSize: size.height * 0.072, textAlign }, joinDate && expireDate ? { flex: text.length } : styles.date],
  });
  const row: ViewStyle = {
    borderTopColor: managed ? colors.primary.main : colors.border.primary,
    paddingTop: size.height * 0.04,
    paddingBottom: size.height * 0.03,
    paddingHorizontal: size.width * 0.04,
    gap: size.width * 0.03,
    justifyContent: joinDate ? 'flex-start' : 'flex-end',
  };
  return (
    <View style={[styles.dates, row]}>
      {joinDate && (
        <OrvikText {...lineOf(joined + joinDate, 'left')} color="tertiary">
          {joined}
          {'  '}
          <OrvikText nested color="primary">
            {joinDate}
          </OrvikText>
        </OrvikText>
      )}
      {expireDate && (
        <OrvikText {...lineOf(expires + expireDate, 'right')} color={isExpired ? 'error' : 'tertiary'}>
          <OrvikText nested weight={isExpired ? 'bold' : undefined}>
            {expires}
          </OrvikText>
          {'  '}
          <OrvikText nested color={isExpired ? undefined : 'primary'}>
            {expireDate}
          </OrvikText>
        </OrvikText>
      )}
    </View>
  );
}

export const CardBack = memo(function CardBack({
  data: { back },
  containerSize,
  containerStyle,
  onBarcodeReady,
  onPress,
}: CardBackProps) {
  const number = getPrintedNumber(back);
  return (
    <ForcedTheme mode="light">
      <View style={[styles.panel, containerSize, containerStyle]}>
        {back && (
          <>
            <Code back={back} size={containerSize} hideNumber={!number} onReady={onBarcodeReady} />
            {number ? (
              <NumberRow number={number} back={back} size={containerSize} onPress={onPress} />
            ) : (
              <View style={styles.rest} />
            )}
            <Dates back={back} size={containerSize} />
          </>
        )}
      </View>
    </ForcedTheme>
  );
});
CardBack.displayName = 'CardBack';

const styles = StyleSheet.create({
  // Paper stays white for the reader, and its print dark.
  panel: { ...ownColors, backgroundColor: '#FFFFFF', overflow: 'hidden' },
  number: { flex: 1, justifyContent: 'center' },
  copy: { position: 'absolute', top: 0, bottom: 0, justifyContent: 'center' },
  rest: { flex: 1 },
  dates: { flexDirection: 'row', alignItems: 'baseline', borderTopWidth: 1 },
  date: { flexShrink: 1 },
});
