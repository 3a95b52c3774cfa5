import { Fragment, useMemo, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { emitSystemEvent } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import type { TranslationKey } from '@/core/i18n/tables/en/table';
import { useTranslation } from '@/core/i18n/useTranslation';
import { formatCurrencyDisplay } from '@/core/money/money';
import { OFFER_ASPECT_RATIO } from '@/offers/cardMeasures';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { Divider } from '@/shared/ui/controls/Divider';
import { CachedImage } from '@/shared/ui/images/CachedImage';
import { IMAGES } from '@/shared/ui/images/pictures';
import { OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { SoundName } from '@/shared/ui/sounds/catalogue';
import { applyOpacity } from '@/shared/ui/theme/colors';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { BagCurrency } from '../../bagRecord';
import { createSectionStyles, IMAGE_WIDTH_SIZE_KEY, useNewIds } from '../frame';
import { SuccessCheckmark } from '../SuccessCheckmark';
import { useSpringBloom } from '../useSpringBloom';
import { buildUpsellRows, type UpsellRow } from './upsell';

interface UpsellSectionProps {
  readonly data: unknown;
  readonly currency: BagCurrency;
  readonly cardImage?: string;
  readonly disabled: boolean;
  readonly onAddMore: () => void;
}

/** One after the other. */
const REVEAL_STEP_MS = 50;

export function UpsellSection({ data, currency, cardImage, disabled, onAddMore }: UpsellSectionProps) {
  const { t } = useTranslation();
  const theme = useTheme();
  const frame = createSectionStyles(theme);
  const rows = useMemo(() => buildUpsellRows(data, t), [data, t]);
  const newIds = useNewIds(rows.map(({ id }) => id));
  if (rows.length === 0) return null;
  const order = rows.filter(({ id }) => newIds.has(id));
  const isAllEarned = rows.every(({ kind }) => kind === 'earned');
  return (
    <View style={frame.container}>
      <View style={frame.header}>
        <OrvikText accessibilityRole="header" color="secondary" style={frame.title}>
          {t(isAllEarned ? 'bag.upsell.rewardsEarned' : 'bag.upsell.almostThere')}
        </OrvikText>
        <OrvikButton
          variant="clear"
          size="xs"
          title={t('bag.upsell.addMore')}
          icon={{ name: 'arrow-forward', position: 'right' }}
          disabled={disabled}
          onPress={onAddMore}
        />
      </View>
      <View
        style={[
          frame.content,
          { borderWidth: theme.borderWidth.xxs, borderColor: applyOpacity(theme.colors.primary.main, 0.8) },
        ]}
      >
        {rows.map((row, index) => (
          <Fragment key={row.id}>
            {index > 0 ? <Divider color="tertiary" style={{ marginHorizontal: theme.spacing.md }} /> : null}
            <Row
              {...{ row, currency, cardImage }}
              isNew={newIds.has(row.id)}
              delay={Math.max(0, order.indexOf(row)) * REVEAL_STEP_MS}
            />
          </Fragment>
        ))}
      </View>
    </View>
  );
}

interface RowProps extends Pick<UpsellSectionProps, 'currency' | 'cardImage'> {
  readonly row: UpsellRow;
  readonly isNew: boolean;
  readonly delay: number;
}

function play(sound: SoundName, reason: string): void {
  emitSystemEvent(Events.UI_PLAY_SOUND, { sound, reason }, undefined, 'BagUpsellRow');
}

function Row({ row, currency, cardImage, isNew, delay }: RowProps) {
  const { spacing } = useTheme();
  const [hasArrived, setArrived] = useState(!isNew);
  const entrance = useSpringBloom(isNew, delay, () => {
    setArrived(true);
    play(SoundName.UPSELL, 'bag_upsell_row_reveal');
    if (row.kind === 'earned') play(SoundName.COMPLETED, 'bag_upsell_row_qualified_reveal');
  });
  return (
    <Animated.View style={[styles.row, { gap: spacing.md, padding: spacing.md }, entrance]}>
      {row.kind === 'stamp' ? <Stamps {...row} /> : <Picture url={row.image ?? cardImage} />}
      <Message row={row} currency={currency} />
      {row.kind === 'earned' && hasArrived ? (
        <SuccessCheckmark size="xs" autoPlay={isNew} playSoundEffect={false} />
      ) : null}
    </Animated.View>
  );
}

function Picture({ url }: { readonly url?: string }) {
  const { size } = useTheme();
  const width = size[IMAGE_WIDTH_SIZE_KEY];
  return (
    <CachedImage
      source={url ? { uri: url } : undefined}
      placeholder={IMAGES.OFFER_REWARD_DEFAULT}
      resizeMode="contain"
      accessible={false}
      style={{ width, height: width / OFFER_ASPECT_RATIO }}
    />
  );
}

function Stamps({ earned, remain }: { readonly earned: number; readonly remain: number }) {
  const { t } = useTranslation();
  const { size } = useTheme();
  const width = size[IMAGE_WIDTH_SIZE_KEY];
  const count = earned + remain;
  // Three lines of three are too high for big ones.
  const columns = count === 4 || count >= 7 ? 4 : 3;
  return (
    <View
      accessible
      role="img"
      aria-label={t('bag.upsell.stamps', { earned, all: count })}
      style={[styles.stamps, { width }]}
    >
      {Array.from({ length: count }, (_, index) => `${index}`).map((key, index) => (
        <OrvikIcon
          key={key}
          name={index < earned ? 'reward-filled' : 'reward'}
          size={Math.floor(width / columns - 3)}
          color={index < earned ? 'primary' : 'tertiary'}
          allowFontScaling={false}
        />
      ))}
    </View>
  );
}

const TEMPLATES = {
  stamp: 'bag.upsell.spendMoreForStamp',
  reward: 'bag.upsell.buyToUnlock',
  offer: 'bag.upsell.spendForOffer',
} as const satisfies Record<string, TranslationKey>;

/** The marks stand where each language wants them. */
const MARKS = /(\[AMOUNT\]|\[REWARD\]|\[OFFER\])/;

function Message({ row, currency }: Pick<RowProps, 'row' | 'currency'>) {
  const { t, locale } = useTranslation();
  const look = { size: 'caption2', color: 'secondary', style: styles.fill } as const;
  if (row.kind === 'earned') return <OrvikText {...look}>{t('bag.upsell.youEarned', { name: row.name })}</OrvikText>;
  const { spend } = row;
  const isWhole = Math.abs(spend - Math.round(spend)) <= 0.01;
  const amount = formatCurrencyDisplay(spend, currency, locale, isWhole ? { precision: 0 } : {});
  const name = row.kind === 'stamp' ? '' : row.name;
  const template = row.kind === 'offer' && row.isUpgrade ? 'bag.upsell.spendToUpgradeOffer' : TEMPLATES[row.kind];
  return (
    <OrvikText {...look}>
      {t(template)
        .split(MARKS)
        .map((part) =>
          part === '[AMOUNT]' ? (
            <OrvikText key={part} nested weight="bold" color="brand">
              {amount}
            </OrvikText>
          ) : MARKS.test(part) ? (
            name
          ) : (
            part
          ),
        )}
    </OrvikText>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  stamps: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', gap: 2 },
  fill: { flex: 1 },
});
