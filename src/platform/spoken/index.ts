import type { UseSpoken } from './types';

export const useSpoken: UseSpoken = () => undefined;
