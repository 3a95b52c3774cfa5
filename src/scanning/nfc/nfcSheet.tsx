/**
 * What people see while the phone waits for a tag. Each run has a sheet of its own, which closes however the
 * run ends; who closes the sheet ends the run.
 */

import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppError } from '@/core/errors/appError';
import type { NFC } from '@/core/errors/codes';
import { errMessage } from '@/core/errors/userMessage';
import { translate } from '@/core/i18n/translate';
import { useTranslation } from '@/core/i18n/useTranslation';
import { spokenBy } from '@/core/util/text';
import { isDoneWithin } from '@/core/util/timing';
import { nfc } from '@/platform/nfc';
import { NfcCancelled } from '@/platform/nfc/types';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { ModalManager } from '@/shared/ui/modals/ModalManager';
import { SheetContent } from '@/shared/ui/modals/SheetContent';
import type { GivenToContent } from '@/shared/ui/modals/types';
import { AnnouncedText } from '@/shared/ui/primitives/Announced';
import { OrvikLoading } from '@/shared/ui/primitives/OrvikLoading';
import type { Spoken } from '@/shared/ui/primitives/Speaker';
import { NFC_COLOR, NFC_RING_R, NFC_RING_SW, NFCIcon } from './NFCIcon';

export interface NfcTexts extends Spoken {
  /** While a tag is awaited. */
  readonly description?: string;
  /** Once it was there. */
  readonly success?: string;
  /** What closing leads to, where that is more than an end. */
  readonly leave?: string;
}

type Phase = 'waiting' | 'found' | 'done' | 'failed';

interface Progress {
  readonly phase: Phase;
  readonly message?: string;
}

const SIDE = 128;
const THICKNESS = SIDE * NFC_RING_SW;
/** Its circle lies exactly on the icon's. */
const RING = { size: 2 * SIDE * NFC_RING_R + THICKNESS, thickness: THICKNESS };

const SEEN_AFTER_MS: Readonly<Partial<Record<Phase, number>>> = { done: 650, failed: 2400 };

interface NfcSheetProps extends NfcTexts, GivenToContent {
  /** Screen readers call the sheet by it. */
  readonly title?: string;
  /** Tells of each step from now on. */
  readonly follow: (tell: (progress: Progress) => void) => () => void;
}

function NfcSheet({ follow, description, success, leave, onClose, safeAreaBottomInset }: NfcSheetProps) {
  const { t } = useTranslation();
  const [{ phase, message }, setProgress] = useState<Progress>({ phase: 'waiting' });
  const [isDrawn, setDrawn] = useState(false);
  useEffect(() => follow(setProgress), [follow]);

  useEffect(() => {
    const time = isDrawn ? SEEN_AFTER_MS[phase] : undefined;
    if (time === undefined) return;
    const timer = setTimeout(onClose, time);
    return () => clearTimeout(timer);
  }, [isDrawn, phase, onClose]);

  const isWaiting = phase === 'waiting';
  const isFailed = phase === 'failed';
  const [heading, text] = isWaiting
    ? [t('scan.nfcTitle'), description || t('scan.nfcSubtitle')]
    : isFailed
      ? [t('err.title'), message || t('scan.nfcError')]
      : [t('buttons.done'), success];
  return (
    <SheetContent hasNews title={heading} onClose={null} safeAreaBottomInset={safeAreaBottomInset}>
      <View style={styles.picture}>
        {isWaiting ? (
          <NFCIcon size={SIDE} />
        ) : (
          <OrvikLoading
            {...RING}
            color={NFC_COLOR}
            successColor={NFC_COLOR}
            status={isFailed ? 'failed' : 'success'}
            playHaptic
            playSoundEffect={false}
            onAnimationComplete={() => setDrawn(true)}
          />
        )}
      </View>
      <AnnouncedText onlyChanges color={isFailed ? 'error' : 'secondary'} style={styles.text}>
        {text || ' '}
      </AnnouncedText>
      {/* The sheet would jump, were there less in it once all is done. */}
      <View style={phase === 'done' && styles.gone} aria-hidden={phase === 'done'}>
        <OrvikButton
          size="lg"
          variant="outline"
          color="secondary"
          title={isFailed ? t('buttons.close') : (leave ?? t('buttons.cancel'))}
          disabled={phase === 'done'}
          onPress={onClose}
        />
      </View>
    </SheetContent>
  );
}

/** A failure that nobody closes has gone by then. */
const FAILURE_GONE_MS = 3500;

/**
 * Runs `work` under a sheet. It says by `onFound` that a tag is there. What it throws is shown, and thrown on once
 * the sheet has closed: what comes next would lie over it.
 */
export async function withNfcSheet<Answer>(
  { speaker, ...texts }: NfcTexts,
  failure: (typeof NFC)[keyof typeof NFC],
  work: (onFound: () => void) => Promise<Answer>,
): Promise<Answer> {
  let progress: Progress = { phase: 'waiting' };
  let tellSheet: ((progress: Progress) => void) | undefined;
  const tell = (next: Progress) => {
    progress = next;
    tellSheet?.(next);
  };
  const isOver = () => progress.phase === 'done' || progress.phase === 'failed';
  const follow: NfcSheetProps['follow'] = (listener) => {
    tellSheet = listener;
    listener(progress);
    return () => {
      tellSheet = undefined;
    };
  };
  let tellClosed: () => void = () => undefined;
  const closed = new Promise<void>((resolve) => {
    tellClosed = resolve;
  });
  /** The tag has been read: what still goes on, at the server above all, is for nobody any more. */
  let leave: (cause: NfcCancelled) => void = () => undefined;
  const left = new Promise<never>((_, reject) => {
    leave = reject;
  });
  let hasGoneBack = false;
  const show = () =>
    ModalManager.showBottomSheet({
      component: NfcSheet,
      speaker,
      dnd: true,
      contentScroll: false,
      hideHandle: true,
      enablePanDownToClose: false,
      enableOverDrag: false,
      backdropPressBehavior: 'none',
      props: { ...texts, follow },
      onBack: () => {
        hasGoneBack = true;
      },
      onClose: () => {
        tellClosed();
        if (progress.phase === 'found') leave(new NfcCancelled());
        if (!isOver()) void nfc.cancel().catch(() => undefined);
      },
    });
  // The system's own sheet ends with the reader: what fails then is still to be said.
  const { systemSheet } = nfc;
  const tellSystem = (words: string | undefined, own: string) => systemSheet?.(words ? spokenBy(speaker, words) : own);
  tellSystem(texts.description, translate('scan.nfcSubtitle'));
  let sheet = systemSheet ? undefined : show();
  try {
    const run = work(() => {
      tell({ phase: 'found' });
      tellSystem(texts.success, translate('buttons.done'));
    });
    const answer = await Promise.race([run, left]);
    tell({ phase: 'done' });
    return answer;
  } catch (cause) {
    const message = errMessage(cause instanceof AppError ? cause : failure);
    tell({ phase: 'failed', message });
    if (cause instanceof NfcCancelled) {
      void sheet?.then((id) => ModalManager.hideBottomSheet(id));
      throw hasGoneBack ? new NfcCancelled(hasGoneBack) : cause;
    }
    sheet ??= show();
    if (ModalManager.isAvailable()) await isDoneWithin(FAILURE_GONE_MS, closed);
    throw cause;
  }
}

const styles = StyleSheet.create({
  picture: { width: SIDE, height: SIDE, alignSelf: 'center', alignItems: 'center', justifyContent: 'center' },
  text: { textAlign: 'center' },
  gone: { opacity: 0 },
});
