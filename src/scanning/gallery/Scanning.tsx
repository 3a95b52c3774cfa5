/** What comes over a screen to be read by others, or to read them. */
import { NFC } from '@/core/errors/codes';
import { nfc } from '@/platform/nfc';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { Row, Section } from '@/shared/ui/gallery/parts';
import { showBarcodeModal } from '../barcodeSheet';
import { withNfcSheet } from '../nfc/nfcSheet';

const CODES = [
  { title: 'Your table', description: 'Show this to the staff.', barcode: 'https://code.orvik.example/table-12' },
  { title: 'Member number', barcode: '4006381333931', barcodeType: 'EAN13' },
] as const;

const waitForTag = () =>
  withNfcSheet({ description: 'Hold your phone to the sign at the door.' }, NFC.NFC_READ_FAILED, () =>
    nfc.withTag(async () => undefined),
  ).catch(() => undefined);

export default function Scanning() {
  return (
    <Section title="Sheets">
      <Row>
        {CODES.map((code) => (
          <OrvikButton key={code.title} title={code.title} onPress={() => void showBarcodeModal(code)} />
        ))}
        <OrvikButton title="A tag" onPress={() => void waitForTag()} />
      </Row>
    </Section>
  );
}
