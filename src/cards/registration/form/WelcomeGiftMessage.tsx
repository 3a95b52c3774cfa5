import { useTranslation } from '@/core/i18n/useTranslation';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import type { FontSizeKey } from '@/shared/ui/theme/tokens';

/** Where the offer stands in the sentence, which each language decides. */
const PLACE = '%offer%';

/** What joining brings, in a sentence that names it in the brand's colour. */
export function WelcomeGiftMessage({ summary, size }: { readonly summary: string; readonly size: FontSizeKey }) {
  const { t } = useTranslation();
  const [before = '', after = ''] = t('cardEdit.form.welcomeGiftMessage').split(PLACE);
  return (
    <OrvikText size={size}>
      {before}
      <OrvikText nested weight="bold" color="brand">
        {summary}
      </OrvikText>
      {after}
    </OrvikText>
  );
}
