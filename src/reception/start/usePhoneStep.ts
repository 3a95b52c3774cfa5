/** From a typed number to the code that proves it. */
import { useNavigation } from '@react-navigation/native';
import { useEffect, useRef, useState } from 'react';
import { Keyboard } from 'react-native';
import { toAppError } from '@/core/errors/appError';
import { App, RECEPTION } from '@/core/errors/codes';
import { errMessage } from '@/core/errors/userMessage';
import { feel } from '@/core/events/feel';
import { translate } from '@/core/i18n/translate';
import { logger } from '@/core/log/logger';
import { getReceptionServices } from '@/core/services';
import { debounce } from '@/core/util/timing';
import type { PhoneHandle } from '@/forms/inputs/phone/IntlTelInput';
import type { ReceptionNavigation } from '../navigation/routes';
import { ReceptionStep } from '../state/steps';

const SOURCE = 'StartScreen';
const log = logger(SOURCE);
/** It changes with the first digits of a full number. */
const COUNTRY_SETTLED_MS = 500;

export function usePhoneStep() {
  const navigation = useNavigation<ReceptionNavigation>();
  const ref = useRef<PhoneHandle>(null);
  // Whoever was interrupted, or comes back to correct the number, finds it there.
  const [value, setValue] = useState(() => getReceptionServices().receptionService.getState().phoneNumber ?? '');
  const [error, setError] = useState<string | null>(null);
  /** Not so when the network or the passkey is to blame. */
  const [isNumberWrong, setNumberWrong] = useState(false);
  const [isBusy, setBusy] = useState(false);
  /** The submission under way. Another number takes it back: its code would go to the wrong phone. */
  const submission = useRef<symbol>(null);
  const hasBeenWarned = useRef(false);

  const showError = (message: string | null, isAboutNumber = false): void => {
    setError(message);
    setNumberWrong(isAboutNumber);
  };

  const [rememberCountry] = useState(() =>
    debounce(() => {
      const country = ref.current?.getSelectedCountry();
      if (!country) return;
      const preferences = { lastSelectedCountry: country.iso2, lastCallingCode: country.dialCode };
      getReceptionServices().receptionService.updatePreferences(preferences);
    }, COUNTRY_SETTLED_MS),
  );
  useEffect(() => rememberCountry.cancel, [rememberCountry]);

  const onChange = (digits: string): void => {
    rememberCountry();
    if (digits !== value) {
      submission.current = null;
      setBusy(false);
    }
    setValue(digits);
    showError(null);
    hasBeenWarned.current = false;
  };

  /** New ranges of numbers come up before the app knows them: after one warning the server decides. */
  const findFault = (): string | null => {
    if (!value) return errMessage(RECEPTION.PHONE_EMPTY);
    if (ref.current?.isValidNumber() || hasBeenWarned.current) return null;
    hasBeenWarned.current = true;
    return translate('reception.start.unsure');
  };

  const submit = async (): Promise<void> => {
    if (submission.current) return;
    const fault = findFault();
    showError(fault, fault !== null);
    if (fault) return;
    const { receptionService } = getReceptionServices();
    const current = Symbol(value);
    const isTakenBack = (): boolean => submission.current !== current;
    submission.current = current;
    setBusy(true);
    Keyboard.dismiss();
    try {
      if (receptionService.hasPendingCode(value)) {
        feel('notificationSuccess', 'session_resumed');
      } else {
        const country = ref.current?.getSelectedCountry();
        await receptionService.sendVerificationCode({
          phoneNumber: value,
          phoneCountryCode: country?.dialCode,
          phoneRegionCode: country?.iso2,
        });
        if (isTakenBack()) return;
      }
      receptionService.transitionToStep(ReceptionStep.PHONE_VERIFICATION);
      navigation.navigate('PhoneVerification');
    } catch (cause) {
      log.warn('No code sent', {}, cause);
      if (isTakenBack()) return;
      const failure = toAppError(cause);
      showError(errMessage(failure), failure.code === App.ACCOUNT.ACCOUNT_MOBILE_INVALID);
    }
    submission.current = null;
    setBusy(false);
  };

  return { field: { ref, value, hasError: isNumberWrong, onChange }, error, showError, isBusy, submit };
}
