import type { ReactNode } from 'react';
import { useCard } from '@/data/hooks/cards';
import { BrandTheme, InstanceTheme } from './ThemeProvider';
import type { BrandStyle } from './theme';

interface RecordThemeProps {
  readonly record: { readonly id: string; readonly cardId: string | null; readonly style: unknown };
  readonly children: ReactNode;
}

/** For what a brand gives: the colours of its card, and over them those of the offer or stamp card itself. */
export function RecordTheme({ record: { id, cardId, style }, children }: RecordThemeProps) {
  const card = useCard(cardId, ['masterId']);
  const own = style ? (
    <InstanceTheme instanceId={id} style={style as BrandStyle}>
      {children}
    </InstanceTheme>
  ) : (
    children
  );
  return card?.masterId ? <BrandTheme masterId={card.masterId}>{own}</BrandTheme> : own;
}
