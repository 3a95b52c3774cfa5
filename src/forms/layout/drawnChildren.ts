import { Children, isValidElement, type ReactNode } from 'react';
import { useIsFieldVisible } from '@/forms/rules/UIRulesProvider';
import { isRenderlessInput } from '@/forms/values/inputFacts';

interface FieldLikeProps {
  readonly name?: unknown;
  readonly type?: unknown;
  readonly children?: ReactNode;
}

interface PlacedChild {
  readonly key: string;
  readonly child: ReactNode;
  /** False for a field that a rule hides, and for one that never shows itself: it stays placed. */
  readonly isDrawn: boolean;
  /** Something drawn stands before it. */
  readonly follows: boolean;
}

/** Which of its children a row or a section draws: it sets its lines between those. */
export function useDrawnChildren(children: ReactNode): PlacedChild[] {
  const isVisible = useIsFieldVisible();
  const isDrawn = (child: ReactNode): boolean => {
    if (!isValidElement<FieldLikeProps>(child)) return true;
    const { name, type, children: inner } = child.props;
    if (typeof type === 'string' && isRenderlessInput(type)) return false;
    if (typeof name === 'string') return isVisible(name);
    const within = Children.toArray(inner);
    return within.length === 0 || within.some(isDrawn);
  };
  let hasDrawn = false;
  return Children.toArray(children).map((child, index) => {
    const key = isValidElement(child) ? String(child.key) : String(index);
    const placed = { key, child, isDrawn: isDrawn(child), follows: hasDrawn };
    hasDrawn ||= placed.isDrawn;
    return placed;
  });
}
