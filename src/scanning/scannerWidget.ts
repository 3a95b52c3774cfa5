/** Reads a code for the card, and does what it is for. */
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { translate } from '@/core/i18n/translate';
import { getText, textsIn } from '@/core/util/objects';
import { BaseWidget } from '@/widgets/baseWidget';
import { createScanScannedPayloadFromBarcode } from './ownCode/scanEvents';
import { scanAnything } from './scanAnything';

const SOURCE = { scanSource: 'widget', scanBoundary: 'widget' };

export class ScannerWidget extends BaseWidget {
  protected async open(): Promise<void> {
    const { barcodeTypes } = this.definition.param;
    const { spot, cardMaster, cardId } = this.context;
    await scanAnything(
      {
        ...(Array.isArray(barcodeTypes) && { barcodeTypes: textsIn(barcodeTypes) }),
        description: getText(this.param, 'description') || translate('scan.scanOrvikCode'),
      },
      {
        cardContext: { id: cardId, masterId: cardMaster.id },
        ...(spot && { spotContext: { id: spot.id, name: spot.name } }),
      },
      (code) => {
        const news = createScanScannedPayloadFromBarcode(code, { ...SOURCE, extras: { widgetId: this.id, cardId } });
        globalEventEmitter.emit(Events.SCAN_SCANNED, news, 'ScannerWidget');
      },
    );
    this.onDone();
  }
}
