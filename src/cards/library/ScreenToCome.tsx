/** In place of a screen that is not built yet. */
import { useNavigation } from '@react-navigation/native';
import { StyleSheet, View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';

export function ScreenToCome() {
  const { t } = useTranslation();
  const navigation = useNavigation();
  return (
    <View style={styles.screen}>
      <OrvikText>{t('discover.empty')}</OrvikText>
      {navigation.canGoBack() && <OrvikButton title={t('buttons.back')} onPress={() => navigation.goBack()} />}
    </View>
  );
}

const styles = StyleSheet.create({ screen: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 24 } });
