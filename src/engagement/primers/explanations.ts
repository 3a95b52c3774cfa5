import { translate } from '@/core/i18n/translate';

/** What people get for a permission. */
export const EXPLANATIONS = {
  notifications: () => ({
    icon: 'notifications_active',
    title: translate('permissions.primer.notifications.titleOnboarding'),
    benefits: [
      { icon: 'update', text: translate('permissions.primer.notifications.benefitUpdates') },
      { icon: 'card_giftcard', text: translate('permissions.primer.notifications.benefitRewards') },
      { icon: 'local_offer', text: translate('permissions.primer.notifications.benefitOffers') },
    ],
    button: translate('permissions.primer.notifications.enableButton'),
  }),
  location: () => ({
    icon: 'location_on',
    title: translate('permissions.primer.location.title'),
    benefits: [
      { icon: 'store', text: translate('permissions.primer.location.benefitNearestStore') },
      { icon: 'directions', text: translate('permissions.primer.location.benefitDirections') },
    ],
    button: translate('permissions.primer.location.enableButton'),
  }),
};
