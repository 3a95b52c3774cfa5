import { setCodeScanner } from '@/forms/codeScanner';
import { formScanner } from '@/scanning/formScanner';
import { createOrvikCodeService } from '@/scanning/ownCodeService';
import { ScannerWidget } from '@/scanning/scannerWidget';
import type { Area } from './area';
import { ComingCommand } from './coming/refusals';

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
  begin: { beforeScreens: () => setCodeScanner(formScanner) },
  commands: { nfc: (object) => new ComingCommand(object), orvikcode: (object) => new ComingCommand(object) },
  widgets: { scanner: () => ScannerWidget },
} satisfies Area;
