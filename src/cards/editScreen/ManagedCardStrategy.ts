import { progressCard } from '@/cards/flow/progressCard';
import { cardNeedsRegistration } from '@/cards/flow/steps';
import { showNetworkRequired } from '@/cards/formScreen/questions';
import { translate } from '@/core/i18n/translate';
import { getPartyServices } from '@/core/services';
import { type Card, stepAt } from '@/data/records/cards/card';
import { StepType } from '@/data/records/cards/cardMaster';
import { cleanValues } from '@/forms/values/formValues';
import { NetworkMonitor } from '@/remote/network/networkMonitor';
import { BaseCardStrategy, type CardEdits, formDataOf, type SavedCard } from './BaseCardStrategy';

/** A brand's own card: until it is registered, its form does that. */
export class ManagedCardStrategy extends BaseCardStrategy {
  protected getHeaderTitle(): string {
    return this.getDerivedTitle(translate('card.one'));
  }

  override needsRegistration(): boolean {
    const { card, master } = this.input;
    return cardNeedsRegistration(card, master);
  }

  override async onSave(edits: CardEdits): Promise<SavedCard | null> {
    if (!this.needsRegistration()) return super.onSave(edits);
    if (NetworkMonitor.isNetworkAvailable()) return this.register(edits);
    await showNetworkRequired();
    return null;
  }

  private async register({ values, ...face }: CardEdits): Promise<SavedCard> {
    const { card } = this.input;
    const answers = cleanValues({ ...formDataOf(card), ...values }, { keepEmptyStrings: true });
    const registered = await getPartyServices().cardService.registerIssuedCard(card.id, answers);
    try {
      await this.write({}, face);
    } catch (cause) {
      // Told as a failure it would make the person register once more.
      this.log.warn('The chosen picture was not kept', { cardId: card.id }, cause);
    }
    void this.goOn(registered);
    return { isRegistered: true, changes: {} };
  }

  /** The server has usually moved the card on itself; a second step would skip one, a payment perhaps. */
  private async goOn({ id, flow }: Card): Promise<void> {
    try {
      if (flow && stepAt(flow) === StepType.REGISTER) await progressCard(id);
      await getPartyServices().cardService.syncNow();
    } catch (cause) {
      this.log.warn('Deferred card save operations failed', { cardId: id }, cause);
    }
  }
}
