import { getPartyServices } from '@/core/services';
import { setCodeScanner } from '@/forms/codeScanner';
import { prepareBarcodes } from '@/scanning/drawing/drawBarcode';
import { formScanner } from '@/scanning/formScanner';
import { NfcActionCommand } from '@/scanning/nfcCommand';
import { OrvikCodeActionCommand } from '@/scanning/ownCodeCommand';
import { createOrvikCodeService } from '@/scanning/ownCodeService';
import { followScannerRequests } from '@/scanning/scannerRequests';
import { ScannerWidget } from '@/scanning/scannerWidget';
import type { Area } from './area';

export const scanning = {
  services: {
    orvikCodeService: ({
      eventEmitter,
      actionService,
      cardRepository,
      cardMasterService,
      personService,
      spotSessionManager,
    }) =>
      createOrvikCodeService(eventEmitter, actionService, {
        cardRepository,
        cardMasterService,
        personService,
        spotSessionManager,
      }),
  },
  // Before any form, also those of the onboarding's profile.
  begin: {
    ready: () => setCodeScanner(formScanner),
    drawn: (services) => followScannerRequests(services),
    settled: () => void prepareBarcodes(),
  },
  commands: {
    nfc: () => new NfcActionCommand(getPartyServices),
    orvikcode: () => new OrvikCodeActionCommand(getPartyServices),
  },
  widgets: { scanner: () => ScannerWidget },
} satisfies Area;
