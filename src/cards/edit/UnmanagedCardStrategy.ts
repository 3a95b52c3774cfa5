import { translate } from '@/core/i18n/translate';
import { isCustomCard } from '@/data/records/cards/cardMaster';
import { BaseCardStrategy, type CardEdits, formDataOf, type SavedCard } from './BaseCardStrategy';

/** A card that the person keeps for themselves: what they type is what it says. */
export class UnmanagedCardStrategy extends BaseCardStrategy {
  protected getHeaderTitle(): string {
    const isCustom = isCustomCard(this.input.master.id);
    return isCustom ? translate('card.custom') : this.getDerivedTitle(translate('card.one'));
  }

  /** Without a holder's name the card's own stands in its place, and changes with it. */
  override onSave({ values, ...face }: CardEdits): Promise<SavedCard | null> {
    const { displayName } = this.input.card;
    const isNamedAlike = displayName === formDataOf(this.input.card).cardName && displayName === values.displayName;
    return super.onSave({ ...face, values: isNamedAlike ? { ...values, displayName: values.cardName } : values });
  }
}
