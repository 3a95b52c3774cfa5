/** The digits of a one-time code as they are typed, pasted or filled in by the system. */
import { useCallback, useEffect, useRef, useState } from 'react';
import type { TextInput } from 'react-native';

export const CODE_LENGTH = 5;

interface OtpCodeOptions {
  readonly isDisabled?: boolean;
  /** Told once of each complete code; absent, the person submits by a button. */
  readonly onComplete?: (code: string) => void;
  readonly onInput?: () => void;
}

export function useOtpCodeInput({ isDisabled = false, onComplete, onInput }: OtpCodeOptions) {
  const [code, setCode] = useState('');
  const [isFocused, setFocused] = useState(false);
  const inputRef = useRef<TextInput>(null);
  const reported = useRef<string | null>(null);
  const isComplete = code.length === CODE_LENGTH;

  useEffect(() => {
    if (!isComplete) reported.current = null;
    else if (onComplete && reported.current !== code) {
      reported.current = code;
      onComplete(code);
    }
  }, [code, isComplete, onComplete]);

  const wasDisabled = useRef(false);
  useEffect(() => {
    // The entry itself stays editable: Android would not give the focus back to one that was not a moment ago.
    if (isDisabled) inputRef.current?.blur();
    // Whoever has to type again goes on where they were.
    else if (wasDisabled.current) inputRef.current?.focus();
    wasDisabled.current = isDisabled;
  }, [isDisabled]);

  const handleChangeText = (text: string) => {
    if (isDisabled) return;
    onInput?.();
    const digits = text.replace(/\D/g, '');
    // Behind a full code there is no place: what comes there begins the next one, typed or pasted.
    const next = isComplete && digits.startsWith(code) ? digits.slice(CODE_LENGTH) || code : digits;
    setCode(next.slice(0, CODE_LENGTH));
  };

  const resetCode = useCallback(() => {
    reported.current = null;
    setCode('');
  }, []);

  return {
    code,
    isComplete,
    isFocused,
    inputRef,
    handleChangeText,
    handleFocus: () => setFocused(true),
    handleBlur: () => setFocused(false),
    resetCode,
  };
}
