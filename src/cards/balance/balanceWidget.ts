/** Lets people keep the balance of a card whose brand doesn't tell it. */
import { getCurrencyForCountry } from '@/core/countries/currencies';
import { getHomeCountry } from '@/core/locale/locale';
import { requireCurrency } from '@/core/money/money';
import { getText } from '@/core/util/objects';
import type { Card } from '@/data/records/cards/card';
import { ModalManager } from '@/shared/ui/modals/ModalManager';
import { BaseWidget } from '@/widgets/baseWidget';
import type { WidgetServices } from '@/widgets/services';
import { brandNotation } from '../face/balance';
import { BalanceEditor } from './BalanceEditor';

interface Services extends WidgetServices {
  cardRepository: { findById(id: string): Promise<Card | null> };
}

export class BalanceWidget extends BaseWidget<Services> {
  override async qualify(): Promise<boolean> {
    return this.context.cardMaster.features?.managed !== true && super.qualify();
  }

  protected async open(): Promise<void> {
    const { cardId } = this;
    const card = await this.services.cardRepository.findById(cardId);
    const ofCard = card?.storedValue;
    const ofProgram = this.context.cardMaster.storedValue;
    const code =
      getText(this.definition.param, 'currency') ||
      ofCard?.currency?.code ||
      ofProgram?.currency?.code ||
      getCurrencyForCountry(getHomeCountry());
    await ModalManager.showBottomSheet({
      component: BalanceEditor,
      hideHandle: true,
      enablePanDownToClose: false,
      backdropPressBehavior: 'none',
      props: {
        cardId,
        currentBalance: ofCard?.balance ?? 0,
        currencyCode: requireCurrency(code, `BalanceWidget.open cardId=${cardId}`),
        ...brandNotation(ofProgram, code),
      },
      onClose: () => this.onDone(),
    });
  }
}
