/** From a new number to the proof that it is the person's. */
import { useEffect, useRef, useState } from 'react';
import { isVerificationChannel, VerificationChannel } from '@/account/oneTimeCode';
import { useShake } from '@/account/verification/OTPCodeInput';
import { CODE_LENGTH, useOtpCodeInput } from '@/account/verification/useOtpCodeInput';
import { useResendCountdown } from '@/account/verification/useResendCountdown';
import { type AppError, toAppError } from '@/core/errors/appError';
import { ACTION, App } from '@/core/errors/codes';
import { errMessage } from '@/core/errors/userMessage';
import { feel } from '@/core/events/feel';
import { translate } from '@/core/i18n/translate';
import type { PhoneHandle } from '@/forms/inputs/phone/IntlTelInput';
import { NetworkMonitor } from '@/remote/network/networkMonitor';
import { proveNumber, requestChange } from './changeMobile';

const RESEND_AFTER_MS = 60_000;

type Mode = 'entry' | 'verification' | 'success';

export function useMobileChange(onChanged: (mobile: string) => void) {
  const phone = useRef<PhoneHandle>(null);
  const [mode, setMode] = useState<Mode>('entry');
  const [mobile, setMobile] = useState('');
  const [channel, setChannel] = useState<VerificationChannel>(VerificationChannel.SMS);
  const [error, setError] = useState<string | null>(null);
  const [isBusy, setBusy] = useState(false);
  const [isManual, setManual] = useState(false);
  const [cardCount, setCardCount] = useState(0);
  const { countdown, waitUntil } = useResendCountdown();
  const { shake, offset } = useShake();
  /** The one under way. Another number takes it back: its code would go to the wrong phone. */
  const request = useRef<symbol>(null);
  const hasBeenWarned = useRef(false);
  const isGone = useRef(false);
  useEffect(() => {
    isGone.current = false;
    return () => {
      isGone.current = true;
    };
  }, []);

  const fail = (message: string, reason: string): void => {
    setError(message);
    feel('notificationError', reason);
  };

  /** One at a time: the key of the keyboard and the button do the same. */
  const run = async <T>(
    ask: () => Promise<T>,
    follow: (answer: T) => void,
    onFailure: (failure: AppError) => void,
  ): Promise<void> => {
    if (request.current) return;
    const current = Symbol(mobile);
    const isTakenBack = (): boolean => request.current !== current;
    request.current = current;
    setBusy(true);
    setError(null);
    try {
      const answer = await ask();
      if (isTakenBack()) return;
      follow(answer);
    } catch (cause) {
      if (isTakenBack()) return;
      if (!isGone.current) onFailure(toAppError(cause));
    }
    request.current = null;
    setBusy(false);
  };

  const succeed = (movedCards: number): void => {
    setCardCount(movedCards);
    onChanged(mobile);
    setMode('success');
  };

  const send = (wanted = channel): Promise<void> =>
    run(
      () => {
        feel('selection', 'change_mobile_initiated');
        return requestChange(mobile, wanted, mode === 'verification');
      },
      ({ channel: used, cardCount: moved }) => {
        if (moved !== undefined) return succeed(moved);
        setChannel(isVerificationChannel(used) ? used : wanted);
        feel('notificationSuccess', 'otp_sent');
        input.resetCode();
        setManual(false);
        waitUntil(Date.now() + RESEND_AFTER_MS);
        setMode('verification');
      },
      (failure) => {
        // They have closed the phone's question themselves, and can press again.
        if (failure.code !== ACTION.ACTION_CANCELLED) fail(errMessage(failure), 'otp_request_failed');
      },
    );

  /** New ranges of numbers come up before the app knows them: after one warning the server decides. */
  const submitNumber = async (): Promise<void> => {
    if (!NetworkMonitor.isNetworkAvailable()) return fail(translate('err.network_offline'), 'network_unavailable');
    if (!mobile) return setError(translate('err.phone_invalid'));
    if (!phone.current?.isValidNumber() && !hasBeenWarned.current) {
      hasBeenWarned.current = true;
      return fail(translate('err.phone_invalid'), 'invalid_phone');
    }
    return send();
  };

  const prove = async (code: string): Promise<void> => {
    if (request.current) return;
    if (code.length !== CODE_LENGTH) {
      fail(translate('reception.phoneVerification.errors.invalidCodeFormat'), 'invalid_code_format');
      return shake();
    }
    await run(
      () => {
        feel('selection', 'verification_initiated');
        return proveNumber(mobile, code);
      },
      succeed,
      (failure) => {
        fail(errMessage(failure), 'mobile_verification_failed');
        const isWrongCode = failure.code === App.ACCOUNT.ACCOUNT_VCODE_INVALID;
        // The next code goes off by itself like the first.
        if (isWrongCode) input.resetCode();
        setManual(!isWrongCode);
        shake();
      },
    );
  };

  const input = useOtpCodeInput({
    isDisabled: isBusy && mode === 'verification',
    onComplete: isManual ? undefined : (code) => void prove(code),
    onInput: () => setError(null),
  });

  return {
    mode,
    mobile,
    error,
    isBusy,
    cardCount,
    entry: {
      ref: phone,
      value: mobile,
      onChange: (digits: string) => {
        if (digits !== mobile) {
          request.current = null;
          setBusy(false);
        }
        setMobile(digits);
        setError(null);
        hasBeenWarned.current = false;
      },
    },
    submitNumber,
    code: { ...input, channel, countdown, shakeAnimation: offset, isManual },
    verify: () => prove(input.code),
    resend: send,
    /** To correct the number. */
    startOver: () => {
      if (request.current) return;
      setError(null);
      setMode('entry');
    },
  };
}
