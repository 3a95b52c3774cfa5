/** What fields have in common that take their value from a code. */
import { Keyboard } from 'react-native';
import { feel } from '@/core/events/feel';
import { useTranslation } from '@/core/i18n/useTranslation';
import { getCodeScanner, type ScannedCode } from '@/forms/codeScanner';
import { IconButton } from '@/shared/ui/buttons/IconButton';

type ScanOptions = Parameters<ReturnType<typeof getCodeScanner>['scan']>[0];

/** Nothing when the camera may not be used or the scanner was closed; people have been told why. */
export async function scanCode(options: ScanOptions): Promise<ScannedCode | null> {
  Keyboard.dismiss();
  feel('impactMedium');
  const scanner = getCodeScanner();
  return (await scanner.mayOpen()) ? scanner.scan(options) : null;
}

interface ScanButtonProps {
  readonly onPress: () => void;
  readonly disabled?: boolean;
  readonly testID?: string;
}

export function ScanButton(props: ScanButtonProps) {
  const { t } = useTranslation();
  return (
    <IconButton
      {...props}
      variant="clear"
      size={32}
      icon={{ name: 'scan-anything', size: 'title2' }}
      accessibilityLabel={t('form.scan')}
    />
  );
}
