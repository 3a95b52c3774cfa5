import { useState } from 'react';
import { listTexts } from '@/core/i18n/translate';
import { useTranslation } from '@/core/i18n/useTranslation';
import type { Sharing } from '@/data/records/person/sharing';
import { OrvikButton, type OrvikButtonProps } from '@/shared/ui/buttons/OrvikButton';
import { askToTakeBack } from './history/takeBack';

interface TakeBackButtonProps extends Pick<OrvikButtonProps, 'size' | 'style'> {
  readonly sharing: Sharing;
  /** Who was to have it. */
  readonly name: string;
}

export function TakeBackButton({ sharing, name, ...look }: TakeBackButtonProps) {
  const { t } = useTranslation();
  const [isBusy, setBusy] = useState(false);
  const takeBack = async () => {
    try {
      await askToTakeBack(sharing, () => setBusy(true));
    } finally {
      setBusy(false);
    }
  };
  return (
    <OrvikButton
      {...look}
      variant="outline"
      color="secondary"
      title={t('sharing.recall')}
      accessibilityLabel={listTexts(t('sharing.recall'), name)}
      loading={isBusy ? {} : null}
      onPress={takeBack}
    />
  );
}
