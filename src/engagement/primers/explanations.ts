import { translate } from '@/core/i18n/translate';
import type { PermissionFeature } from '@/core/permissions/vocabulary';
import type { Question } from './SheetQuestion';

export interface ExplainedPermission {
  readonly permission: PermissionFeature;
  /** "settings" where only those can change it; whoever asks opens them. */
  readonly ctaMode?: 'grant' | 'settings';
}

const EXPLANATIONS: Readonly<Partial<Record<PermissionFeature, () => Question>>> = {
  notifications: () => ({
    title: translate('permissions.primer.notifications.titleOnboarding'),
    benefits: [
      { icon: 'update', text: translate('permissions.primer.notifications.benefitUpdates') },
      { icon: 'card_giftcard', text: translate('permissions.primer.notifications.benefitRewards') },
      { icon: 'local_offer', text: translate('permissions.primer.notifications.benefitOffers') },
    ],
    button: translate('permissions.primer.notifications.enableButton'),
  }),
  location: () => ({
    title: translate('permissions.primer.location.title'),
    benefits: [
      { icon: 'store', text: translate('permissions.primer.location.benefitNearestStore') },
      { icon: 'directions', text: translate('permissions.primer.location.benefitDirections') },
    ],
    button: translate('permissions.primer.location.enableButton'),
  }),
};

/** What people get for a permission, as far as there is more to say than that it is needed. */
export function explanationOf({ permission, ctaMode = 'grant' }: ExplainedPermission): Question {
  const explanation = EXPLANATIONS[permission]?.() ?? {
    title: translate('permissions.default.title', { feature: translate(`permissions.features.${permission}`) }),
    message: translate('permissions.default.description'),
    button: translate('permissions.primer.continue'),
  };
  return ctaMode === 'settings' ? { ...explanation, button: translate('permissions.openSettings') } : explanation;
}
