/**
 * Checks the code and leads on: somebody who has an account into the wallet, a newcomer to the
 * next step. A code counts once. So when something fails after it was accepted, another try goes
 * on from there and doesn't send it again.
 */
import { useCallback, useRef, useState } from 'react';
import { Keyboard } from 'react-native';
import { useOtpCodeInput } from '@/account/verification/useOtpCodeInput';
import { toAppError } from '@/core/errors/appError';
import { App, RECEPTION, UNKNOWN } from '@/core/errors/codes';
import { errMessage } from '@/core/errors/userMessage';
import { emitSystemEvent } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { feel } from '@/core/events/feel';
import { translate } from '@/core/i18n/translate';
import { logger } from '@/core/log/logger';
import { isValidCodeFormat } from '@/core/phone/digits';
import { getReceptionServices } from '@/core/services';
import { useOnboardingHost } from '../host';
import { admitNewcomer, findStartupCard, type NewcomerRoute } from '../service/admission';
import type { SignIn } from '../service/receptionService';

const SOURCE = 'useVerificationFlow';
const log = logger(SOURCE);

const WRONG_FORMAT = 'invalid_code_format';
/** Whatever else fails is no reason to look for a slip in the code. */
const REFUSALS_OF_CODE: ReadonlySet<string> = new Set([
  App.ACCOUNT.ACCOUNT_VCODE_INVALID,
  RECEPTION.ACCOUNT_VCODE_EXPIRED,
  RECEPTION.CODE_INVALID,
]);

interface VerificationFlowOptions {
  readonly onError: () => void;
  readonly onAdmitted: (route: NewcomerRoute) => void;
  /** The code that was sent can't be used any more. */
  readonly onCodeSpent: () => void;
}

/** Counted over visits of the screen and restarts of the app, too. */
function countAttempt() {
  const reception = getReceptionServices().receptionService;
  const now = Date.now();
  const { verificationAttempts = 0, verificationStartedAt = now, phoneNumber } = reception.getState();
  const attempts = verificationAttempts + 1;
  reception.updateState({
    verificationAttempts: attempts,
    verificationStartedAt,
    lastVerificationAttemptAt: now,
  });
  return { phoneNumber, attempts, startedAt: verificationStartedAt };
}

async function check(code: string): Promise<SignIn> {
  const { startedAt, ...attempt } = countAttempt();
  try {
    const signIn = await getReceptionServices().receptionService.verifyCode(code);
    feel('notificationSuccess', 'verification_success');
    const durationSec = Math.round((Date.now() - startedAt) / 1000);
    emitSystemEvent(Events.RECEPTION_OTP_VERIFIED, { ...attempt, durationSec }, undefined, SOURCE);
    return signIn;
  } catch (cause) {
    // What fails later, once the code was right, is no failure of the code: whoever counts these looks for lost codes.
    const { code: errorCode } = toAppError(cause);
    emitSystemEvent(Events.RECEPTION_OTP_FAILED, { ...attempt, errorCode }, undefined, SOURCE);
    throw cause;
  }
}

export function useVerificationFlow({ onError, onAdmitted, onCodeSpent }: VerificationFlowOptions) {
  const host = useOnboardingHost();
  const [isBusy, setBusy] = useState(false);
  const [error, setError] = useState<string | null>(null);
  const [isCodeWrong, setCodeWrong] = useState(false);
  /** After a failure that lies elsewhere the person says when to try again. */
  const [isManual, setManual] = useState(false);
  const isInFlight = useRef(false);
  const accepted = useRef<SignIn | null>(null);

  const showError = useCallback((message: string | null) => {
    setError(message);
    setCodeWrong(false);
  }, []);

  const fail = (message: string, reason: string): void => {
    const isRefused = REFUSALS_OF_CODE.has(reason);
    showError(message);
    setCodeWrong(isRefused || reason === WRONG_FORMAT);
    // The next code is typed into empty boxes, and goes off by itself like the first.
    if (isRefused) input.resetCode();
    setManual(!isRefused);
    onError();
    feel('notificationError', reason);
  };

  const goOn = async (signIn: SignIn): Promise<void> => {
    await host.endEarlierParty();
    if (signIn.isReturning) {
      // The app leaves onboarding on this; until then the screen stays busy.
      await getReceptionServices().receptionService.completeReceptionForReturningUser();
      return;
    }
    const route = admitNewcomer(getReceptionServices().receptionService, signIn);
    void host.startParty();
    onAdmitted(route);
  };

  const submit = async (code: string): Promise<void> => {
    if (isInFlight.current) return;
    if (!accepted.current && !isValidCodeFormat(code)) {
      fail(translate('reception.phoneVerification.errors.invalidCodeFormat'), WRONG_FORMAT);
      return;
    }
    isInFlight.current = true;
    setBusy(true);
    showError(null);
    Keyboard.dismiss();
    feel('selection', 'verification_initiated');
    try {
      accepted.current ??= await check(code);
      await goOn(accepted.current);
    } catch (cause) {
      log.warn('Verification error', {}, cause);
      const failure = toAppError(cause);
      if (accepted.current?.isReturning) fail(errMessage(UNKNOWN.UNKNOWN_GENERIC), 'login_error');
      else if (accepted.current && findStartupCard(accepted.current)) {
        fail(translate('reception.phoneVerification.errors.cardProcessingError'), 'card_processing_error');
      } else fail(errMessage(failure), failure.code);
      // Whatever else went wrong, the server may have taken the code and its answer got lost.
      if (!accepted.current && failure.code !== App.ACCOUNT.ACCOUNT_VCODE_INVALID) onCodeSpent();
      setBusy(false);
    } finally {
      isInFlight.current = false;
    }
  };

  const input = useOtpCodeInput({
    isDisabled: isBusy,
    onComplete: isManual ? undefined : (code) => void submit(code),
    onInput: () => showError(null),
  });

  const { resetCode } = input;
  const startOver = useCallback(() => {
    resetCode();
    showError(null);
    setManual(false);
  }, [resetCode, showError]);

  return { ...input, isBusy, error, showError, isCodeWrong, isManual, submit: () => submit(input.code), startOver };
}
