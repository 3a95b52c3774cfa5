/** Pays at a shop: the code at the till says for what, and which card it takes. */
import { flagIn, listIn, namesIn, sealed } from '@/actions/command/data';
import type { ActionRunner } from '@/actions/types';
import { showUIActions } from '@/actions/uiActions';
import { ActionObject, CardAction, PaymentAction } from '@/actions/vocabulary';
import { BarcodeType } from '@/core/barcodes/barcodeTypes';
import { Events } from '@/core/events/catalogue';
import { translate } from '@/core/i18n/translate';
import { getField, getText, textsIn } from '@/core/util/objects';
import { withoutPlaceholders } from '@/core/util/templates';
import { getCodeScanner } from '@/forms/codeScanner';
import type { OrvikCodeService } from '@/scanning/ownCodeService';
import { showInfoToast } from '@/shared/ui/overlays/toasts';
import { BaseWidget } from '@/widgets/baseWidget';
import type { WidgetServices } from '@/widgets/services';

interface Services extends WidgetServices {
  actionService: ActionRunner;
  orvikCodeService: Pick<OrvikCodeService, 'readCommand'>;
}

export class PayWidget extends BaseWidget<Services> {
  protected async open(): Promise<void> {
    const { id, kind, key } = this;
    this.emit(Events.WIDGET_LIFECYCLE_PHASE, { id, kind, key, phase: 'open' });
    const { barcodeTypes = [BarcodeType.QRCODE] } = this.definition.param;
    const scanner = getCodeScanner();
    if (await scanner.mayOpen()) {
      const description = getText(this.param, 'description');
      const preferredTypes = [BarcodeType.QRCODE];
      const code = await scanner.scan({ barcodeTypes: textsIn(barcodeTypes), preferredTypes, description });
      if (code) await this.preview(await this.services.orvikCodeService.readCommand(code));
    }
    this.onDone();
  }

  /** What the program takes, unless the widget or the code says otherwise. */
  private get methods(): readonly unknown[] {
    const ofProgram = Object.keys(getField(this.context.cardMaster, 'payments.methods', 'object') ?? {});
    return getField(this.definition.param, 'payments', 'list') ?? ofProgram;
  }

  private async preview(command: Awaited<ReturnType<OrvikCodeService['readCommand']>>): Promise<void> {
    if (command?.object !== ActionObject.PAY || command.action !== PaymentAction.PREVIEW) {
      await showInfoToast(translate('scan.notForPaying'));
      return;
    }
    const { data: wanted = sealed({}), context: origin } = command;
    const cardRequired = flagIn(wanted, 'cardRequired') ?? false;
    const { actionService } = this.services;
    const found = await actionService.execute({
      object: ActionObject.CARD,
      action: CardAction.DISCOVER,
      // Asked by the app itself, which would fill in what a code has left open.
      data: withoutPlaceholders({ cardMasterIds: namesIn(wanted, 'cardMasterIds'), cardRequired }),
    });
    const cardId = getText(found.data, 'card.id');
    if (cardRequired && !cardId) return this.show(found);
    const data = { ...wanted, methods: listIn(wanted, 'methods') ?? this.methods };
    const context = { ...origin, ...(cardId && { cardId }) };
    const preview = { object: ActionObject.PAY, action: PaymentAction.PREVIEW, data, context };
    this.show(await actionService.execute(preview, { card: { id: this.cardId } }));
  }

  private show({ uiActions }: { readonly uiActions: Parameters<typeof showUIActions>[0] }): void {
    showUIActions(uiActions, this.services.eventEmitter, 'PayWidget');
  }
}
