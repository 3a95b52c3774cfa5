/** Edits the opening hours of a place and hands them back to whoever opened the screen. */
import { useNavigation, useRoute } from '@react-navigation/native';
import { useRef, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useTranslation } from '@/core/i18n/useTranslation';
import type { OpeningHours } from '@/data/records/places/place';
import { Header } from '@/shared/ui/headers/Header';
import { useScreenBackHandler } from '@/shared/ui/motion/useScreenBackHandler';
import { SCROLLVIEW_PROPS } from '@/shared/ui/theme/layout';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { OpeningHoursSummary } from './OpeningHoursSummary';

interface OpeningHoursParams {
  readonly value?: OpeningHours | null;
  readonly onSuccess?: (hours: OpeningHours) => unknown;
  readonly onCancel?: () => void;
}

export function OpeningHoursScreen() {
  const { value, onSuccess, onCancel } = (useRoute().params ?? {}) as OpeningHoursParams;
  const navigation = useNavigation();
  const { t } = useTranslation();
  const { colors, spacing } = useTheme();
  const { bottom } = useSafeAreaInsets();
  const [periods, setPeriods] = useState(() => value?.periods ?? []);
  const [specific, setSpecific] = useState(() => value?.specific ?? []);
  const [isEditing, setEditing] = useState(false);
  const scroll = useRef<ScrollView>(null);
  const isGrowing = useRef(false);
  const [shown, setShown] = useState(value);
  // The route in front may be asked for again, for another place.
  if (shown !== value) {
    setShown(value);
    setPeriods(value?.periods ?? []);
    setSpecific(value?.specific ?? []);
  }
  useScreenBackHandler();

  const cancel = () => {
    onCancel?.();
    navigation.goBack();
  };
  const finish = () => {
    void onSuccess?.({ periods, specific });
    navigation.goBack();
  };
  return (
    <View style={[styles.screen, { backgroundColor: colors.background.primary }]}>
      <Header
        title={t('places.openingHours.title')}
        leftButton={{ title: t('buttons.cancel'), onPress: cancel }}
        rightButton={{ title: t('buttons.done'), disabled: isEditing, onPress: finish }}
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
