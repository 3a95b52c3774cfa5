/** The app's own pictures, for whatever brings none itself. `tools/pictures` draws them. */
import androidPin from '../../../../assets/images/androidpin.webp';
import card from '../../../../assets/images/card.webp';
import stampEmpty from '../../../../assets/images/default_stamp_empty.webp';
import stamped from '../../../../assets/images/default_stamp_stamped.webp';
import female from '../../../../assets/images/female.webp';
import gift from '../../../../assets/images/gift.webp';
import giftUse from '../../../../assets/images/gift_use.webp';
import male from '../../../../assets/images/male.webp';
import messageCover from '../../../../assets/images/message_cover.webp';
import offer from '../../../../assets/images/offer.webp';
import orvik from '../../../../assets/images/orvik.webp';
import appLogo from '../../../../assets/images/orvik_app_logo.webp';
import logo from '../../../../assets/images/orvik_logo.webp';
import pin from '../../../../assets/images/pin.webp';
import selectedPin from '../../../../assets/images/selectedpin.webp';
import unknown from '../../../../assets/images/unknown.webp';

export const IMAGES = {
  CARD_DEFAULT: card,
  /** Also of vouchers, products, merchants' logos and ways to pay. */
  OFFER_REWARD_DEFAULT: offer,
  DEFAULT_STAMPED: stamped,
  DEFAULT_EMPTY: stampEmpty,
  MESSAGE_COVER: messageCover,
  GIFT_IMAGE: gift,
  GIFT_USE_IMAGE: giftUse,
  AVATAR_UNKNOWN: unknown,
  AVATAR_FEMALE: female,
  AVATAR_MALE: male,
  /** The logo on its own ground, in place of a brand's. */
  ORVIK_LOGO: logo,
  /** The logo alone. */
  ORVIK: orvik,
  ORVIK_APP_LOGO: appLogo,
  SELECTED_PIN: selectedPin,
  UNSELECTED_PIN: pin,
  ANDROID_PIN: androidPin,
  /** Width to height, of `CARD_DEFAULT` and every card. */
  CARD_ASPECT_RATIO: 1.6,
} as const;
