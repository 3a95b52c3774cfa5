/** The sheet's one button: it opens the door, or does something about one that stays shut. */
import { useTranslation } from '@/core/i18n/useTranslation';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { AuthorizeWithLabel } from '../authorise/AuthorizeWithLabel';
import { PinnedFooter } from '../sheet/PinnedFooter';
import { useShownState } from '../sheet/shownState';
import type { MachineHold } from './hold';
import { presentMachineError } from './presentMachineError';

interface MachineFooterProps {
  readonly hold: MachineHold;
  readonly onClose: () => void;
  /** Where the balance that is too small can be topped up. */
  readonly onTopUp?: () => void;
}

export function MachineFooter({ hold, onClose, onTopUp }: MachineFooterProps) {
  const { t, locale } = useTranslation();
  const { phase, chosen, methods, settingUp, error } = useShownState(hold);
  const { isFast } = hold.request;

  const failed = () => {
    const action = error && presentMachineError(error, t, locale).primaryAction;
    if (action === 'retry') return <OrvikButton size="lg" title={t('buttons.retry')} onPress={hold.retry} />;
    if (action === 'topUp' && onTopUp)
      return <OrvikButton size="lg" title={t('machine.actions.topUpNow')} onPress={onTopUp} />;
    if (action === 'topUp' && hold.hasChoice)
      return <OrvikButton size="lg" title={t('payment.request.payOtherwise')} onPress={hold.retry} />;
    return <OrvikButton size="lg" title={t('buttons.done')} onPress={onClose} />;
  };
  const toAdd = methods.find(({ requiresSetup }) => requiresSetup);
  const button = () => {
    if (phase === 'failed') return failed();
    if (phase === 'offline') return <OrvikButton size="lg" title={t('buttons.retry')} onPress={hold.retry} />;
    if (phase === 'online') return <OrvikButton size="lg" title={t('buttons.continue')} onPress={hold.retry} />;
    if (isFast || phase === 'open' || phase === 'over') return null;
    return (
      <OrvikButton
        size="lg"
        title={chosen ? undefined : t('machine.auth.addPaymentMethod')}
        accessibilityLabel={chosen ? `${t('payment.authorizeWith')} ${chosen.name}` : undefined}
        disabled={!(chosen ?? toAdd) || settingUp !== undefined}
        loading={phase === 'choice' ? undefined : {}}
        onPress={() => (chosen || !toAdd ? hold.authorise() : hold.choose(toAdd))}
      >
        {chosen && phase === 'choice' ? <AuthorizeWithLabel method={chosen} /> : null}
      </OrvikButton>
    );
  };
  return <PinnedFooter>{button()}</PinnedFooter>;
}
