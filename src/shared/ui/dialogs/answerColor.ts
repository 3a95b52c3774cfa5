import type { AlertButton } from '@/platform/alert/types';

type Answer = Pick<AlertButton, 'style' | 'isPreferred'>;

/** Beside the button that changes nothing, the other one is what the question is about. */
export function answerColor({ style, isPreferred }: Answer, buttons: readonly Answer[]): 'error' | 'brand' | undefined {
  if (style === 'destructive') return 'error';
  if (isPreferred) return 'brand';
  const isAnswer = style !== 'cancel' && buttons.length === 2 && buttons.some((other) => other.style === 'cancel');
  return isAnswer ? 'brand' : undefined;
}
