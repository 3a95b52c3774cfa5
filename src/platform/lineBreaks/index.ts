import type { LineBreaks } from './types';

/** On iOS the standard way, which React Native turns off, also keeps Korean words whole. */
const usual = { lineBreakStrategyIOS: 'standard' } as const;

export const lineBreaks: LineBreaks = { usual, even: { ...usual, textBreakStrategy: 'balanced' } };
