/** Where a card in the wallet is changed, registered with its brand, or deleted. */
import { type RouteProp, useRoute } from '@react-navigation/native';
import { StyleSheet } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { getCardDetailTop } from '@/cards/cardGeometry';
import { CardFormScreen } from '@/cards/formScreen/CardFormScreen';
import { CardImageSection } from '@/cards/formScreen/CardImageSection';
import { useScreenFlight } from '@/cards/formScreen/useScreenFlight';
import { useTypedName } from '@/cards/formScreen/useTypedName';
import type { WalletRoutes } from '@/cards/list/routes';
import { useTranslation } from '@/core/i18n/useTranslation';
import { Form } from '@/forms/Form';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { useCardEdit } from './useCardEdit';

export function CardEditScreen() {
  const { t } = useTranslation();
  const theme = useTheme();
  const { top } = useSafeAreaInsets();
  const { cardId, master, problem, form, formRef, faces, progress, isSilent, onSave, onDelete, onBack } = useCardEdit();
  const { morphOnBack } = useRoute<RouteProp<WalletRoutes, 'CardEdit'>>().params;
  const { cardRef, cardStyle, screenStyle, isFlying } = useScreenFlight(morphOnBack === true ? cardId : undefined);
  const name = useTypedName(formRef, master?.id, !problem && form !== undefined);
  const [logo] = master?.brand?.logos ?? [];
  const frame = {
    title: form?.look.headerTitle || t('cardEdit.fallbackTitle'),
    logoUrl: logo?.thumbnail || logo?.standard || undefined,
    cardTop: getCardDetailTop(top, theme),
    onBack,
    style: screenStyle,
    isFlying,
  };
  if (problem || !form) {
    return (
      <CardFormScreen {...frame}>
        {problem && <OrvikText style={styles.message}>{t(`cardEdit.errors.${problem}`)}</OrvikText>}
        <OrvikButton title={t('buttons.back')} onPress={onBack} style={{ marginTop: theme.spacing.xl }} />
      </CardFormScreen>
    );
  }

  const { definition, initialValues, look } = form;
  const toolbar = {
    primaryButtonLabel: look.primaryButtonLabel,
    onPrimaryPress: onSave,
    isPrimaryLoading: progress === 'saving',
    isPrimarySuccess: progress === 'saved',
    longWaitNote: isSilent ? t('card.registration.silent') : undefined,
    showDeleteButton: look.showDeleteButton,
    onDeletePress: onDelete,
  };
  const card = (
    <CardImageSection
      {...faces}
      cardId={cardId}
      name={name}
      showSelector={look.showImageSelector}
      onUpload={look.showCustomImageUpload ? faces.handleUploadCardImage : undefined}
      isUploading={faces.isEditorOpen}
      targetRef={cardRef}
      style={cardStyle}
    />
  );
  return (
    <CardFormScreen {...frame} card={card} toolbar={toolbar}>
      {definition ? (
        <Form definition={definition} defaultValues={initialValues} formRef={formRef} validationPlacement="inline" />
      ) : (
        <OrvikText color="secondary" style={styles.message}>
          {t('cardEdit.errors.noFormDefinition')}
        </OrvikText>
      )}
    </CardFormScreen>
  );
}

const styles = StyleSheet.create({ message: { textAlign: 'center' } });
