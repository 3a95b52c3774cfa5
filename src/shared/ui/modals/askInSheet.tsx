/** A bottom sheet that asks for something. */
import { type FunctionComponent, useCallback } from 'react';
import { ModalManager } from './ModalManager';
import type { GivenToContent, SheetOptions } from './types';

type Given = Omit<GivenToContent, 'visible'>;

export interface Asking<Answer> extends Given {
  /** Closes the sheet, too. */
  readonly onAnswer: (answer: Answer) => void;
}

export type AnswerTo<Props> = Props extends { readonly onAnswer: (answer: infer Answer) => void } ? Answer : never;

interface SheetProps extends Given {
  readonly title?: string;
  readonly content: FunctionComponent<Asking<never>>;
  readonly settings: object;
  readonly note: (answer: unknown) => void;
}

function AskingSheet({ content: Content, settings, note, title: _title, onClose, ...given }: SheetProps) {
  const answer = useCallback(
    (value: unknown) => {
      note(value);
      onClose();
    },
    [note, onClose],
  );
  return <Content {...settings} {...given} onClose={onClose} onAnswer={answer} />;
}

interface AskingOptions<Answer> extends Omit<SheetOptions, 'onBack'> {
  readonly title?: string;
  /** What the phone's way back answers; nothing without it. */
  readonly backAnswer?: Answer;
  /** Gets the handle by which `ModalManager` closes it. */
  readonly onShown?: (handle: string) => void;
}

/** Only an answer or the way back closes it. */
const USUAL: SheetOptions = { backdropPressBehavior: 'none', enableOverDrag: false, hideHandle: true };

/**
 * Resolves when the sheet has gone, so that another one may follow: with the answer, or with null when it was
 * closed without one. `title` is for screen readers; while a sheet of that title is open there is no second one.
 */
export function askInSheet<Props extends Asking<never>>(
  content: FunctionComponent<Props>,
  settings: Omit<Props, keyof Asking<never>>,
  { title, onShown, backAnswer, ...options }: AskingOptions<AnswerTo<Props>> = {},
): Promise<AnswerTo<Props> | null> {
  return new Promise((resolve, reject) => {
    let answer: AnswerTo<Props> | null = null;
    ModalManager.showBottomSheet<SheetProps>({
      ...USUAL,
      // The way to a sheet can take a moment, in which people tap again.
      dedupeKey: title,
      ...options,
      component: AskingSheet,
      props: {
        title,
        content: content as unknown as FunctionComponent<Asking<never>>,
        settings,
        note: (value) => {
          answer = value as AnswerTo<Props>;
        },
      },
      onBack: () => {
        answer = backAnswer ?? null;
      },
      onClose: () => resolve(answer),
    }).then(onShown, reject);
  });
}
