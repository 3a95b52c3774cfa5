import type { Page } from 'playwright-core';
import { until } from '@/core/testing/until';

/** Whoever uses keys or a screen reader goes on from where these words stand. */
export const goesOnAt = (page: Page, words: string): Promise<void> =>
  until(() =>
    page.evaluate((wanted) => {
      const { activeElement, body } = document;
      return activeElement !== null && activeElement !== body && (activeElement.textContent ?? '').includes(wanted);
    }, words),
  );
