/** Reads a code for the card, and does what it is for. */

import { translate } from '@/core/i18n/translate';
import { logger } from '@/core/log/logger';
import { getText } from '@/core/util/objects';
import { getCodeScanner } from '@/forms/codeScanner';
import { showErrorDialog } from '@/shared/ui/overlays/showErrorDialog';
import { BaseWidget } from '@/widgets/baseWidget';
import { textsOf } from '@/widgets/definitions/readDefinition';
import type { WidgetServices } from '@/widgets/services';
import type { CodeService } from './codeService';

const log = logger('ScannerWidget');

interface Services extends WidgetServices {
  orvikCodeService: Pick<CodeService, 'handleCode'>;
}

export class ScannerWidget extends BaseWidget<Services> {
  protected async open(): Promise<void> {
    const { barcodeTypes } = this.definition.param;
    const description = getText(this.param, 'description') || translate('scan.description');
    const scanner = getCodeScanner();
    if (await scanner.mayOpen()) {
      const code = await scanner.scan({
        ...(Array.isArray(barcodeTypes) && { barcodeTypes: textsOf(barcodeTypes) }),
        description,
      });
      if (code) await this.handle(code);
    }
    this.onDone();
  }

  private async handle(code: Parameters<CodeService['handleCode']>[0]): Promise<void> {
    const { spot, cardMaster, cardId } = this.context;
    try {
      await this.services.orvikCodeService.handleCode(code, {
        widgetId: this.id,
        cardContext: { id: cardId, masterId: cardMaster.id },
        ...(spot && { spotContext: { id: spot.id, name: spot.name } }),
      });
    } catch (cause) {
      log.warn('A scanned code led nowhere', { widgetId: this.id }, cause);
      await showErrorDialog({ message: translate('scan.failed'), buttons: 'ok' });
    }
  }
}
