/** Milliseconds that people don't notice. The dashboard marks what takes longer. */
export const WIDGET_PERFORMANCE_TARGETS = { WIDGET_CREATION: 10, CARD_REFRESH: 50 } as const;
/** For the templates of all kinds together. */
export const TEMPLATE_PERFORMANCE_TARGET = 5;
