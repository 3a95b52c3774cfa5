/** The form of a newcomer to whom a brand has sent a card: its invitation first, then the form below the card. */
import { useEffect, useMemo, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { JoinCard } from '@/cards/registration/flow/JoinCard';
import { JoinSurface } from '@/cards/registration/flow/JoinSurface';
import { useFlowCard } from '@/cards/registration/flow/useFlowCard';
import { type JoinLayout, useJoinLayout } from '@/cards/registration/flow/useJoinLayout';
import { type JoinStage, useJoinStages } from '@/cards/registration/flow/useJoinStages';
import { FormFrame } from '@/cards/registration/form/FormFrame';
import { useSharer } from '@/cards/registration/invitation/useSharer';
import { deriveZarboWelcomeOffer } from '@/cards/registration/invitation/welcomeOffer';
import { useExpansionAnimation } from '@/cards/registration/motion/useExpansionAnimation';
import { useTranslation } from '@/core/i18n/useTranslation';
import { useCard } from '@/data/hooks/cards';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import { Form } from '@/forms/Form';
import type { FormHandle } from '@/forms/form/BaseForm';
import { useReattachOnFocusAndResume } from '@/shared/ui/motion/useReattach';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { applyOpacity } from '@/shared/ui/theme/colors';
import { FIXED_BOTTOM_POSITION } from '@/shared/ui/theme/layout';
import { useBrandMeta, useTheme } from '@/shared/ui/theme/ThemeProvider';
import { AMBER } from '../start/AmberScreen';
import { ProfileFooter } from './ProfileFooter';
import { buildReceptionForm } from './receptionForm';
import { useAnswers } from './useAnswers';
import { type StartupCard, useProfileSave } from './useProfileSave';

interface StartupProfileProps {
  readonly cardId: string;
  readonly master: CardMaster;
  /** The form when the person was interrupted there. */
  readonly initialStage: JoinStage;
  /** A brand may ask for an address, which is searched for with the signed-in mode's services. */
  readonly hasParty: boolean;
  /** The form is there, so the next step of onboarding has begun. */
  readonly onForm: () => void;
  readonly onDecline: () => void;
}

export function StartupProfile({ cardId, master, initialStage, hasParty, onForm, onDecline }: StartupProfileProps) {
  const { colors, mode } = useTheme();
  const layout = useJoinLayout();
  const motion = useExpansionAnimation(initialStage === 'form');
  const { stage, isFormMounted, expand } = useJoinStages(motion, initialStage);
  const { data } = useFlowCard({ cardId, masterId: master.id, selectedImageIndex: 0 });
  const { name = '', logo } = useBrandMeta(master.id) ?? {};
  const welcomeOffer = useMemo(() => deriveZarboWelcomeOffer(master), [master]);
  useEffect(() => {
    if (isFormMounted) onForm();
  }, [isFormMounted, onForm]);

  const { sharer, when } = useCard(cardId) ?? {};
  const invitingFriend = useSharer(cardId, sharer);
  const card: StartupCard = {
    id: cardId,
    name: data?.cardName ?? name,
    sharerId: sharer?.personId ?? undefined,
    isRegistered: Boolean(when?.registered),
  };
  return (
    <View style={styles.screen}>
      <JoinSurface
        hasBackdrop={false}
        motion={motion}
        layout={layout}
        stage={stage}
        formBackground={colors.background.tertiary}
        reattachTick={useReattachOnFocusAndResume()}
        card={data && <JoinCard stage={stage} layout={layout} data={data} formMode={mode} />}
        invitation={
          initialStage === 'zarbo'
            ? {
                masterId: master.id,
                brand: { name, logoUrl: logo },
                sharer: invitingFriend,
                welcomeOffer,
                onAccept: expand,
                onDecline: () => motion.triggerExit(onDecline),
              }
            : undefined
        }
        form={
          isFormMounted && hasParty ? (
            <StartupForm card={card} master={master} layout={layout} brandName={name} />
          ) : undefined
        }
      />
    </View>
  );
}

interface StartupFormProps {
  readonly card: StartupCard;
  readonly master: CardMaster;
  readonly layout: JoinLayout;
  readonly brandName: string;
}

function StartupForm({ card, master, layout, brandName }: StartupFormProps) {
  const { t, currentLanguage } = useTranslation();
  const { colors } = useTheme();
  const form = useRef<FormHandle>(null);
  const { isBusy, save } = useProfileSave(form, card);
  // The record changes while its brand is synchronised; the form must not.
  const template = useRef(master).current;
  const definition = useMemo(() => buildReceptionForm(template, currentLanguage), [template, currentLanguage]);
  const footer = (
    <View style={FIXED_BOTTOM_POSITION}>
      <ProfileFooter isBusy={isBusy} background={applyOpacity(colors.background.tertiary, 0.95)} onPress={save} />
    </View>
  );
  return (
    <FormFrame layout={layout} brandName={brandName} footer={footer}>
      <OrvikText size="body2" color="secondary" style={styles.centred}>
        {t('reception.profile.description')}
      </OrvikText>
      <Form definition={definition} defaultValues={useAnswers(form)} formRef={form} validationPlacement="inline" />
      <OrvikText size="caption2" color="secondary" style={styles.centred}>
        {t('reception.profile.privacy')}
      </OrvikText>
    </FormFrame>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: AMBER, overflow: 'hidden' },
  centred: { textAlign: 'center' },
});
