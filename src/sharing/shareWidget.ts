/** Shares the card, or shows with whom it is shared already. */
import { Events } from '@/core/events/catalogue';
import type { PartyServices } from '@/core/services';
import { stepOf } from '@/data/records/cards/card';
import { StepType } from '@/data/records/cards/cardMaster';
import { ShareMode } from '@/data/records/person/sharing';
import type { ModalRequest } from '@/shared/ui/modals/modalTypes';
import { BaseWidget } from '@/widgets/baseWidget';
import type { WidgetServices } from '@/widgets/services';
import { isPassedOnTooOften } from './rules';

const SHARE_STEPS: readonly string[] = [StepType.SHARE, StepType.SHAREORUSE];

type Services = WidgetServices & Pick<PartyServices, 'sharingService'>;

export class ShareWidget extends BaseWidget<Services> {
  /** Named by the parameters, or by the widget's own key. */
  private get shareMode(): ShareMode {
    const named = [this.definition.param.mode, this.key];
    return Object.values(ShareMode).find((mode) => named.includes(mode)) ?? ShareMode.INVITE;
  }

  override async qualify(): Promise<boolean> {
    const { card, cardMaster } = this.context;
    // The card's own flow asks for it already.
    if (SHARE_STEPS.includes(stepOf(card))) return false;
    const policy = cardMaster.sharePolicies?.find(({ mode }) => mode === this.shareMode);
    return policy !== undefined && !isPassedOnTooOften(policy, card.sharer) && super.qualify();
  }

  protected async open(): Promise<void> {
    const { limit } = this.definition.param;
    const request = {
      cardId: this.cardId,
      title: this.label,
      shareMode: this.shareMode,
      shareLimit: typeof limit === 'number' ? limit : undefined,
      onResult: () => this.onDone(),
    };
    const shown: ModalRequest = (await this.services.sharingService.isShared(this.cardId))
      ? { modalType: 'sharingHistory', ...request }
      : { modalType: 'share', ...request };
    this.emit(Events.UI_MODAL_SHOW, shown);
  }
}
