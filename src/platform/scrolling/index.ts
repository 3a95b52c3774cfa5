import { useAnimatedScrollHandler as useSystemHandler } from 'react-native-reanimated';
import type { UseAnimatedScrollHandler } from './types';

export const useAnimatedScrollHandler: UseAnimatedScrollHandler = useSystemHandler;
