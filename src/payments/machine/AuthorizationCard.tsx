/** What somebody at a machine agrees to, and with what it is held. */

import { StyleSheet, View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { formatCurrencyDisplay } from '@/core/money/money';
import { Divider } from '@/shared/ui/controls/Divider';
import { CachedImage } from '@/shared/ui/images/CachedImage';
import { Announced } from '@/shared/ui/primitives/Announced';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useBrandMeta, useTheme } from '@/shared/ui/theme/ThemeProvider';
import { MethodRow } from '../sheet/MethodRow';
import type { HoldView, MachineHold } from './hold';

interface AuthorizationCardProps {
  readonly hold: MachineHold;
  readonly view: HoldView;
}

export function AuthorizationCard({ hold, view }: AuthorizationCardProps) {
  const { t, locale } = useTranslation();
  const { spacing, colors, borderRadius, size } = useTheme();
  const { amount, currency, masterId } = hold.request;
  const logo = useBrandMeta(masterId)?.logo;
  const { phase, methods, chosen, settingUp, problem } = view;
  const held = amount > 0 ? t('machine.auth.held', { amount: formatCurrencyDisplay(amount, currency, locale) }) : '';
  return (
    <View style={{ gap: spacing.xl }}>
      <View style={[styles.row, { gap: spacing.lg }]}>
        {logo ? (
          <CachedImage
            source={{ uri: logo }}
            resizeMode="contain"
            style={{ width: size.m64, height: size.m64, borderRadius: borderRadius.sm }}
          />
        ) : null}
        <View style={[styles.fill, { gap: spacing.xxs }]}>
          <OrvikText weight="600" color="brand">
            {t('machine.auth.grabAndGo')}
          </OrvikText>
          <OrvikText size="heading1" weight="bold">
            {t('machine.auth.onlyPayForWhatYouTake')}
          </OrvikText>
        </View>
      </View>
      <OrvikText color="secondary">{held || t('machine.auth.authorizeNowPayLater')}</OrvikText>
      <View
        accessibilityRole="radiogroup"
        style={{ backgroundColor: colors.background.elevated, borderRadius: borderRadius.lg, overflow: 'hidden' }}
      >
        {methods.map((method, index) => (
          <View key={method.key}>
            {index > 0 ? <Divider color="secondary" style={{ marginLeft: spacing.lg }} /> : null}
            <MethodRow
              method={method}
              isAlone
              isShared={false}
              amount={method.key === chosen?.key ? amount : undefined}
              disabled={phase !== 'choice' || (settingUp !== undefined && settingUp !== method.key)}
              isBusy={settingUp === method.key}
              onPress={() => hold.choose(method)}
              adjustBy={() => undefined}
            />
          </View>
        ))}
      </View>
      {problem ? (
        <Announced role="alert" words={problem}>
          <OrvikText color="error">{problem}</OrvikText>
        </Announced>
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({ row: { flexDirection: 'row', alignItems: 'center' }, fill: { flex: 1 } });
