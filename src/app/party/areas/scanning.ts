import { translate } from '@/core/i18n/translate';
import type { CodeService } from '@/scanning/codeService';
import { ScannerWidget } from '@/scanning/scannerWidget';
import { showInfoToast } from '@/shared/ui/overlays/toasts';
import type { Area } from './area';
import { ComingCommand, refuse } from './coming/refusals';

const codeService: CodeService = {
  /** Opens the scanner and does what the code is for. */
  scanAnything: () => showInfoToast(translate('actions.notYet.message')),
  handleCode: () => refuse(),
  readCommand: () => undefined,
};

export const scanning = {
  services: { orvikCodeService: () => codeService },
  commands: { nfc: (object) => new ComingCommand(object), orvikcode: (object) => new ComingCommand(object) },
  widgets: { scanner: () => ScannerWidget },
} satisfies Area;
