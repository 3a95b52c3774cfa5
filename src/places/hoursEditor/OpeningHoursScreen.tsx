/** Edits the opening hours of a place and hands them back to whoever opened the screen. */
import { useRoute } from '@react-navigation/native';
import { useRef, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useTranslation } from '@/core/i18n/useTranslation';
import { logger } from '@/core/log/logger';
import type { OpeningHours } from '@/data/records/places/place';
import { Header } from '@/shared/ui/headers/Header';
import { useScreenBackHandler } from '@/shared/ui/motion/useScreenBackHandler';
import { useCloseScreen } from '@/shared/ui/navigation/useCloseScreen';
import { showErrorToast } from '@/shared/ui/overlays/toasts';
import { SCROLLVIEW_PROPS } from '@/shared/ui/theme/layout';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { OpeningHoursSummary } from './OpeningHoursSummary';
import { datedDays } from './schedule';

const log = logger('OpeningHoursScreen');

interface OpeningHoursParams {
  readonly value?: OpeningHours | null;
  /** May take its time. When it fails, the person can try again. */
  readonly onSuccess?: (hours: OpeningHours) => unknown;
  readonly onCancel?: () => void;
}

export function OpeningHoursScreen() {
  const { value, onSuccess, onCancel } = (useRoute().params ?? {}) as OpeningHoursParams;
  const leave = useCloseScreen();
  const { t } = useTranslation();
  const { colors, spacing } = useTheme();
  const { bottom } = useSafeAreaInsets();
  const [periods, setPeriods] = useState(() => value?.periods ?? []);
  const [specific, setSpecific] = useState(() => datedDays(value));
  const [isEditing, setEditing] = useState(false);
  const [isSaving, setSaving] = useState(false);
  const scroll = useRef<ScrollView>(null);
  const isGrowing = useRef(false);
  const [shown, setShown] = useState(value);
  // The route in front may be asked for again, for another place.
  if (shown !== value) {
    setShown(value);
    setPeriods(value?.periods ?? []);
    setSpecific(datedDays(value));
  }
  useScreenBackHandler();

  const cancel = () => {
    onCancel?.();
    leave();
  };
  const finish = async () => {
    setSaving(true);
    try {
      await onSuccess?.({ periods, specific });
      leave();
    } catch (cause) {
      log.warn('Opening hours were not saved', {}, cause);
      void showErrorToast(t('places.failed.save'));
      setSaving(false);
    }
  };
  return (
    <View style={[styles.screen, { backgroundColor: colors.background.primary }]}>
      <Header
        kind="deeper"
        title={t('places.openingHours.title')}
        onLeave={cancel}
        leaveTitle={t('buttons.cancel')}
        action={{
          title: t('buttons.done'),
          disabled: isEditing,
          loading: isSaving ? {} : null,
          onPress: finish,
        }}
      />
      <ScrollView
        ref={scroll}
        onContentSizeChange={() => {
          if (isGrowing.current) scroll.current?.scrollToEnd();
          isGrowing.current = false;
        }}
        {...SCROLLVIEW_PROPS}
        contentContainerStyle={{ padding: spacing.xl, paddingBottom: bottom + spacing.xl, gap: spacing.xxl }}
      >
        <OpeningHoursSummary
          periods={periods}
          specific={specific}
          onPeriodsChange={setPeriods}
          onSpecificChange={setSpecific}
          onEditingChange={setEditing}
          onAddAtEnd={() => {
            isGrowing.current = true;
          }}
        />
      </ScrollView>
    </View>
  );
}

const styles = StyleSheet.create({ screen: { flex: 1 } });
