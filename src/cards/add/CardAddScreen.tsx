/** Where a card is typed in: one of a brand that keeps no cards itself, or one without a brand. */
import { useRef, useState } from 'react';
import { StyleSheet } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useTranslation } from '@/core/i18n/useTranslation';
import { isCustomCard } from '@/data/records/cards/cardMaster';
import { Form } from '@/forms/Form';
import { activateBackwardMorph } from '@/shared/ui/morph/orchestrator';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { getCardBorderRadius, getCardContentSize, getCardDetailTop } from '../cardGeometry';
import { getBrandName } from '../cardNames';
import { getCategoryTagsForCard } from '../categories/tags';
import { getCardRenderData } from '../face/renderData';
import { CardFormScreen } from '../formScreen/CardFormScreen';
import { CardImageSection } from '../formScreen/CardImageSection';
import { useScreenFlight } from '../formScreen/useScreenFlight';
import { useTypedName } from '../formScreen/useTypedName';
import type { LibraryScreenProps } from '../library/routes';
import { useCardSize } from '../presentation/useCardSize';
import { findCardImageSources } from '../useCardRenderData';
import { landInWallet } from './landing';
import { useCardAdd } from './useCardAdd';

export function CardAddScreen({ route, navigation }: LibraryScreenProps<'CardAddScreen'>) {
  const { masterId, morphId, morphOnBack, ghostCardData, source } = route.params;
  const { t } = useTranslation();
  const theme = useTheme();
  const { top } = useSafeAreaInsets();
  const slot = useCardSize();
  const { master, form, formRef, faces, progress, save, mayLeave } = useCardAdd({ masterId });
  const [landingId, setLandingId] = useState<string>();
  const { cardRef, cardStyle, screenStyle, isFlying } = useScreenFlight(morphId, landingId);

  const face = faces.face ?? ghostCardData?.image;
  const data = face && { id: masterId, image: face };
  const borderRadius = getCardBorderRadius(getCardContentSize(face, slot).width);

  const isLeaving = useRef(false);
  const close = () => {
    if (navigation.isFocused() && navigation.canGoBack()) navigation.goBack();
    // Whoever has gone to another tab meanwhile finds the form again, and wants to leave it then.
    else isLeaving.current = false;
  };
  const handleBack = async () => {
    if (isLeaving.current || progress !== 'open') return;
    isLeaving.current = await mayLeave();
    if (!isLeaving.current) return;
    if (!morphOnBack || !morphId || !data) return close();
    const element = { elementType: 'card', payload: { data } } as const;
    activateBackwardMorph({ id: morphId, element, target: cardRef, borderRadius, navigate: close, fallback: close });
  };
  const handleSave = async () => {
    const stored = await save();
    if (!stored || !master) return;
    const { card, isMerged } = stored;
    setLandingId(card.id);
    landInWallet({
      cardId: card.id,
      cardMasterId: masterId,
      cardCategories: getCategoryTagsForCard(undefined, master),
      trigger: isMerged ? 'merge' : source,
      // As its row shows it: a card that was there already may have another face.
      data: getCardRenderData(card, master, findCardImageSources(card, master), false),
      source: cardRef,
      borderRadius,
      showWallet: () => navigation.getParent()?.navigate('Wallet', { screen: 'CardsList', pop: true }),
    });
  };

  const name = useTypedName(formRef, masterId, form !== undefined);
  const [logo] = master?.brand?.logos ?? [];
  const options = master?.options;
  return (
    <CardFormScreen
      title={master ? getBrandName(master) : t(isCustomCard(masterId) ? 'card.custom' : 'card.one')}
      logoUrl={logo?.thumbnail || logo?.standard || undefined}
      cardTop={getCardDetailTop(top, theme)}
      onBack={handleBack}
      style={screenStyle}
      isFlying={isFlying}
      toolbar={{
        primaryButtonLabel: t('buttons.add'),
        onPrimaryPress: handleSave,
        isPrimaryLoading: progress === 'saving',
        isPrimarySuccess: progress === 'saved',
        isPrimaryDisabled: !form?.definition,
      }}
      card={
        <CardImageSection
          {...faces}
          face={face}
          cardId={masterId}
          name={name}
          showSelector={faces.masterImageCount > 1 && options?.cardImage !== true}
          onUpload={options?.customImage === true ? faces.handleUploadCardImage : undefined}
          isUploading={faces.isEditorOpen}
          targetRef={cardRef}
          style={cardStyle}
        />
      }
    >
      {form?.definition ? (
        <Form
          definition={form.definition}
          defaultValues={form.initialValues}
          formRef={formRef}
          validationPlacement="inline"
        />
      ) : (
        <OrvikText style={styles.message}>{t('cardEdit.errors.masterNotFound')}</OrvikText>
      )}
    </CardFormScreen>
  );
}

const styles = StyleSheet.create({ message: { textAlign: 'center' } });
