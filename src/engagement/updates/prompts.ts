/** The two ways to tell of a newer version. Both answer whether the person wants it now. */
import { translate } from '@/core/i18n/translate';
import { showDialog } from '@/shared/ui/overlays/showDialog';
import { askQuestion } from '../primers/SheetQuestion';

/** The old app can't be used any further, so there is no other way than the store. */
export async function insist(version: string): Promise<boolean> {
  const answer = await showDialog({
    title: translate('update.titleRequired'),
    message: translate('update.forceMessage', { version }),
    buttons: [{ title: translate('update.updateNow'), color: 'brand', titleStyle: { fontWeight: 'bold' } }],
    backdropDismiss: false,
    disableBack: true,
  });
  return answer === 0;
}

export const recommend = (version: string): Promise<boolean> =>
  askQuestion({
    title: translate('update.recommended.title'),
    message: translate('update.recommended.message', { version }),
    benefits: [{ icon: 'verified_user', text: translate('update.recommended.benefit') }],
    button: translate('update.updateNow'),
  });
