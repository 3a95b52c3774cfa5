/** Shares the card, or shows with whom it is shared already. */
import { Events } from '@/core/events/catalogue';
import { StepType } from '@/data/records/cards/cardMaster';
import { type EntityType, ShareMode, type Sharing } from '@/data/records/person/sharing';
import type { ModalRequest } from '@/shared/ui/modals/modalTypes';
import { BaseWidget } from '@/widgets/baseWidget';

interface ShareRequest {
  readonly cardId: string;
  readonly masterId: string;
  readonly title: string;
  readonly shareMode: ShareMode;
  /** How many people at once. */
  readonly shareLimit?: number;
  readonly onResult?: () => void;
}

/** How the share sheet ends. */
export interface ShareAnswer {
  readonly dismissed: boolean;
  readonly data?: { readonly success?: boolean; readonly sharingId?: string; readonly error?: string };
}

/** An offer or a ticket for somebody else. */
interface GiveRequest {
  readonly entityType: EntityType;
  readonly entityId: string;
  readonly onResult?: (answer: ShareAnswer) => void;
}

declare module '@/shared/ui/modals/modalTypes' {
  interface ModalRequests {
    share: ShareRequest | GiveRequest;
    sharingHistory: ShareRequest & { readonly sharings: readonly Sharing[]; readonly entityName: string };
  }
}

const SHARE_STEPS: readonly string[] = [StepType.SHARE, StepType.SHAREORUSE];

export class ShareWidget extends BaseWidget {
  /** Named by the parameters, or by the widget's own key. */
  private get shareMode(): ShareMode {
    const named = [this.definition.param.mode, this.key];
    return Object.values(ShareMode).find((mode) => named.includes(mode)) ?? ShareMode.INVITE;
  }

  override async qualify(): Promise<boolean> {
    const { card, cardMaster } = this.context;
    // The card's own flow asks for it already.
    if (SHARE_STEPS.includes(card.flow?.steps?.[card.flow.at ?? 0] ?? '')) return false;
    const policy = cardMaster.sharePolicies?.find(({ mode }) => mode === this.shareMode);
    if (!policy) return false;
    const limit = policy.max?.generation;
    const generation = card.sharer?.generation;
    const isTooFar = typeof limit === 'number' && typeof generation === 'number' && generation >= limit;
    return !isTooFar && super.qualify();
  }

  protected open(): void {
    const { card, cardMaster } = this.context;
    const { limit } = this.definition.param;
    const request: ShareRequest = {
      cardId: this.cardId,
      masterId: cardMaster.id,
      title: this.label,
      shareMode: this.shareMode,
      shareLimit: typeof limit === 'number' ? limit : undefined,
      onResult: () => this.onDone(),
    };
    const sharings = card.sharings.filter(({ when }) => !when?.cancelled);
    const entityName = cardMaster.name || card.displayName || '';
    const shown: ModalRequest =
      sharings.length > 0
        ? { modalType: 'sharingHistory', ...request, sharings, entityName }
        : { modalType: 'share', ...request };
    this.emit(Events.UI_MODAL_SHOW, shown);
  }
}
