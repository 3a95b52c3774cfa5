import { translate } from '@/core/i18n/translate';
import { isCustomCard } from '@/data/records/cards/cardMaster';
import { BaseCardStrategy, type CardEdits, formDataOf, type SavedCard } from './BaseCardStrategy';

/** A card that the person keeps for themselves: what they type is what it says. */
export class UnmanagedCardStrategy extends BaseCardStrategy {
  protected getHeaderTitle(): string {
    const isCustom = isCustomCard(this.input.master.id);
    return isCustom ? translate('card.custom') : this.getDerivedTitle(translate('card.one'));
  }

  /** A card of the person's own has its name in place of a holder's where there is none: it changes with the card's. */
  override onSave({ values, ...face }: CardEdits): Promise<SavedCard | null> {
    const { card, master } = this.input;
    const isCalledAlike = isCustomCard(master.id) && card.displayName === formDataOf(card).cardName;
    const follows = isCalledAlike && card.displayName === values.displayName;
    return super.onSave({ ...face, values: follows ? { ...values, displayName: values.cardName } : values });
  }
}
