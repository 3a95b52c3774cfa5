/** The steps that need a text and a button or two. */
import { useTranslation } from '@/core/i18n/useTranslation';
import { formatDateTime } from '@/core/time/formatDateTime';
import { Avatar } from '@/shared/ui/controls/Avatar';
import { openStoreListing } from '@/shared/ui/dialogs/storePage';
import { PulsingHeader } from './PulsingHeader';
import { StepComponent } from './StepComponent';
import { StepHeader } from './StepHeader';

export interface CardSender {
  readonly name: string;
  readonly imageUrl?: string | null;
}

interface RegisterStepProps {
  /** A friend who has passed it on, else the brand. */
  readonly sender?: CardSender;
  readonly accepted?: boolean;
  /** Else the card is ready with the yes. */
  readonly hasForm?: boolean;
  /** Settles once the card is the person's, or they have read why not. */
  readonly onAccept: () => unknown;
  readonly onDecline: () => unknown;
  readonly onRegister: () => unknown;
}

/** For a card that somebody has sent. */
export function RegisterStep(props: RegisterStepProps) {
  const { sender, accepted = false, hasForm = true, onAccept, onDecline, onRegister } = props;
  const { t } = useTranslation();
  if (accepted) {
    return (
      <StepComponent
        title={t('card.steps.register.acceptedTitle')}
        message={t('card.steps.register.acceptedMessage')}
        buttons={[{ title: t('card.steps.register.button'), onPress: onRegister }]}
      />
    );
  }
  return (
    <StepComponent
      header={
        sender && (
          <StepHeader
            picture={
              <Avatar size="md" shape="circle" source={sender.imageUrl} text={sender.name} accessibilityLabel="" />
            }
            status={sender.name}
            title={t('card.steps.register.title')}
          />
        )
      }
      title={sender ? undefined : t('card.steps.register.title')}
      message={t(hasForm ? 'card.steps.register.message' : 'card.steps.register.giftMessage')}
      buttons={[
        { title: t('card.steps.register.acceptButton'), onPress: onAccept },
        { title: t('card.steps.register.declineButton'), onPress: onDecline, color: 'secondary' },
      ]}
    />
  );
}

export function ExpiredStep({ expiredOn, onJoin }: { readonly expiredOn: Date; readonly onJoin: () => unknown }) {
  const { t } = useTranslation();
  return (
    <StepComponent
      title={t('card.steps.expired.title')}
      message={t('card.steps.expired.message', { date: formatDateTime(expiredOn).format('ll') })}
      buttons={[{ title: t('card.steps.expired.join'), onPress: onJoin }]}
    />
  );
}

/** For a card that only a later version of the app can show. */
export function UpdateStep({ minVersion }: { readonly minVersion: string }) {
  const { t } = useTranslation();
  // A phone without a store has no other way to update either.
  const openStore = () => openStoreListing().catch(() => undefined);
  return (
    <StepComponent
      header={<PulsingHeader icon={{ name: 'update', type: 'material' }} title={t('update.titleRequired')} />}
      message={minVersion ? t('update.required.message', { minVersion }) : t('update.required.generic')}
      buttons={[{ title: t('update.required.updateApp'), onPress: openStore }]}
    />
  );
}

/** The brand has to agree first. Whoever hears of nothing yet can ask to be told. */
export function ApprovalStep({ onEnableNotifications }: { readonly onEnableNotifications?: () => unknown }) {
  const { t } = useTranslation();
  const button = { title: t('permissions.primer.notifications.enableButton'), onPress: onEnableNotifications };
  return (
    <StepComponent
      header={<PulsingHeader icon={{ name: 'clock-outline' }} title={t('card.steps.approval.title')} />}
      message={t('card.steps.approval.message')}
      buttons={onEnableNotifications && [button]}
    />
  );
}
