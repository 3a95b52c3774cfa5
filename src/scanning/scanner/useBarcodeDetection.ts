/** Decides what becomes of a code that was read: taken, shown first, refused, or read already. */
import { useRef, useState } from 'react';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { useIsGone } from '@/core/util/useIsGone';
import { createScanScannedPayloadFromBarcode } from '../ownCode/scanEvents';
import { isOrvikCode } from '../ownCodes';
import type { CodeFrame, DecodedOrvikCode, DetectedBarcode } from '../scanRecords';
import { createAgreement } from './agreement';

/** A code just handled is still in view. */
const REPEATED_MS = 3000;

export interface ScanPreviewAction {
  readonly type: string;
  readonly data: { readonly barcodeType?: string; readonly codeValue?: string };
  readonly onConfirm: () => void;
}

/**
 * What the caller of the scanner says to a code: null refuses it, false takes it, true takes it once the person
 * has confirmed it where previews are wanted. A preview of the caller's own is shown in place of the usual one.
 */
export type JudgeCode = (
  code: DetectedBarcode,
  decoded?: DecodedOrvikCode,
) => null | boolean | ScanPreviewAction | Promise<null | boolean | ScanPreviewAction>;

interface Detection {
  readonly onCodeDetected?: JudgeCode;
  readonly enablePreview: boolean;
  readonly decodeOrvikCode: (code: DetectedBarcode) => Promise<DetectedBarcode | null>;
  readonly onSuccess: (code: DetectedBarcode) => void;
  readonly onError: (cause: unknown) => void;
}

export function useBarcodeDetection(detection: Detection) {
  const latest = useRef(detection);
  latest.current = detection;
  const isGone = useIsGone();
  const [agrees] = useState(createAgreement);
  const [detectedFrame, setDetectedFrame] = useState<CodeFrame>();
  const [preview, setPreview] = useState<ScanPreviewAction>();
  /** A code is being handled, or somebody else needs the camera to rest. */
  const [isBusy, setBusy] = useState(false);
  /** Asked by pictures that come before the screen is drawn anew. */
  const isPaused = useRef(false);
  /** By value: when it may count again, or never while it is being handled. */
  const handled = useRef(new Map<string, number>());

  const pause = () => {
    isPaused.current = true;
  };
  const resume = () => {
    isPaused.current = false;
    setDetectedFrame(undefined);
    setPreview(undefined);
    setBusy(false);
  };
  /** The person doesn't want the code that is shown, which is still in view. */
  const dismissPreview = () => {
    if (preview?.data.codeValue) handled.current.set(preview.data.codeValue, Date.now() + REPEATED_MS);
    resume();
  };

  const accept = (code: DetectedBarcode, source: string) => {
    if (isGone()) return;
    const origin = { scanSource: source, scanBoundary: 'scanner' };
    const news = createScanScannedPayloadFromBarcode(code, origin);
    globalEventEmitter.emit(Events.SCAN_SCANNED, news, 'useBarcodeDetection');
    latest.current.onSuccess(code);
  };

  const decide = async (read: DetectedBarcode, source: string): Promise<void> => {
    const { decodeOrvikCode, onCodeDetected, enablePreview } = latest.current;
    const code = isOrvikCode(read.value) ? await decodeOrvikCode(read) : read;
    if (isGone()) return;
    if (!code) return resume();
    const verdict = onCodeDetected ? await onCodeDetected(code, code.decoded) : true;
    if (isGone()) return;
    if (verdict === null) return resume();
    if (!enablePreview || verdict === false) return accept(code, source);
    const { type: barcodeType, value: codeValue } = code;
    const usual = { type: 'default', data: { barcodeType, codeValue }, onConfirm: () => accept(code, source) };
    setBusy(false);
    setPreview(typeof verdict === 'object' ? verdict : usual);
  };

  const handleCodeDetected = async (code: DetectedBarcode, source: 'camera' | 'image'): Promise<void> => {
    if (source === 'camera' && !agrees(code)) return resume();
    const repeatable = handled.current.get(code.value) ?? 0;
    // The first handling of the same code has the frame.
    if (repeatable === Number.POSITIVE_INFINITY) return;
    if (repeatable > Date.now()) return resume();
    handled.current.set(code.value, Number.POSITIVE_INFINITY);
    pause();
    setBusy(true);
    setDetectedFrame(code.frame);
    try {
      await decide(code, source);
    } catch (cause) {
      if (!isGone()) latest.current.onError(cause);
    } finally {
      handled.current.set(code.value, Date.now() + REPEATED_MS);
    }
  };

  return { handleCodeDetected, detectedFrame, preview, dismissPreview, isBusy, isPaused, pause, resume };
}
