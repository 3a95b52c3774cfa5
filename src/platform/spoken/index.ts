import type { UseSpoken } from './types';

export const useSpoken: UseSpoken = () => undefined;
export const useSpokenChange: UseSpoken = () => undefined;
