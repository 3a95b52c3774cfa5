/**
 * The phone that the browser and the tests play, driven by hand: hold a tag to it, deliver a
 * push, answer a prompt, take its network away. `reset` puts every condition back; what the
 * app has stored stays.
 *
 * Only for tests and the browser's console. In builds for development and for journeys it is `orvikDevice` there.
 */
import { alertControls } from '../alert/index.web';
import { appStateControls } from '../appState/index.web';
import { backButtonControls } from '../backButton/index.web';
import { backgroundFetchControls } from '../backgroundFetch/index.web';
import { biometricsControls } from '../biometrics/index.web';
import { brightnessControls } from '../brightness/index.web';
import { calendarControls } from '../calendar/index.web';
import { cameraControls } from '../camera/played';
import { clipboardControls } from '../clipboard/index.web';
import { clockControls } from '../clock/index.web';
import { contactControls } from '../contacts/index.web';
import { crashControls } from '../crash/index.web';
import { deviceControls } from '../device/index.web';
import { galleryControls } from '../gallery/index.web';
import { geolocationControls } from '../geolocation/index.web';
import { hapticControls } from '../haptics/index.web';
import { holdControls } from '../hold/index.web';
import { imageCacheControls } from '../imageCache/index.web';
import { linkControls } from '../links/index.web';
import { localeControls } from '../localeFacts/index.web';
import { nativePayControls } from '../nativePay/index.web';
import { networkControls } from '../network/index.web';
import { nfcControls } from '../nfc/index.web';
import { notificationControls } from '../notifications/index.web';
import { passkeyControls } from '../passkeys/index.web';
import { permissionControls } from '../permissions/index.web';
import { pictureChooserControls } from '../pictureChooser/index.web';
import { pushControls } from '../push/index.web';
import { searchControls } from '../searchIndex/index.web';
import { secureStoreControls } from '../secureStore/index.web';
import { shareControls } from '../share/index.web';
import { socketControls } from '../sockets/index.web';
import { soundControls } from '../sound/index.web';
import { storeReviewControls } from '../storeReview/index.web';
import { stripeControls } from '../stripe/index.web';
import { walletSheetControls } from '../walletSheets/index.web';
import { launchControls } from './launches';
import { resetAll } from './resets';

export const standIns = {
  ...alertControls,
  ...appStateControls,
  ...backButtonControls,
  ...backgroundFetchControls,
  ...biometricsControls,
  ...brightnessControls,
  ...calendarControls,
  ...cameraControls,
  ...clipboardControls,
  ...clockControls,
  ...contactControls,
  ...crashControls,
  ...deviceControls,
  ...galleryControls,
  ...geolocationControls,
  ...hapticControls,
  ...holdControls,
  ...imageCacheControls,
  ...launchControls,
  ...linkControls,
  ...localeControls,
  ...nativePayControls,
  ...networkControls,
  ...nfcControls,
  ...notificationControls,
  ...passkeyControls,
  ...permissionControls,
  ...pictureChooserControls,
  ...pushControls,
  ...searchControls,
  ...secureStoreControls,
  ...shareControls,
  ...socketControls,
  ...soundControls,
  ...storeReviewControls,
  ...stripeControls,
  ...walletSheetControls,
  reset: resetAll,
};
