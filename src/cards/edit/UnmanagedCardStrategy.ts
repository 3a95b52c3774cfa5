import { translate } from '@/core/i18n/translate';
import { isCustomCard } from '@/data/records/cards/cardMaster';
import { BaseCardStrategy } from './BaseCardStrategy';

/** A card that the person keeps for themselves: what they type is what it says. */
export class UnmanagedCardStrategy extends BaseCardStrategy {
  protected getHeaderTitle(): string {
    const isCustom = isCustomCard(this.input.master.id);
    return isCustom ? translate('card.custom') : this.getDerivedTitle(translate('card.one'));
  }
}
