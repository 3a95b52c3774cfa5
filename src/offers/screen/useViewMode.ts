import { useState } from 'react';

type ViewMode = 'carousel' | 'list';

/** How a screen shows its things, side by side or below each other, as long as it is there. */
export function useViewMode(initialMode: ViewMode = 'carousel') {
  const [mode, setMode] = useState(initialMode);
  return {
    mode,
    setMode,
    toggleMode: () => setMode((current) => (current === 'carousel' ? 'list' : 'carousel')),
    isCarousel: mode === 'carousel',
    isList: mode === 'list',
  };
}
