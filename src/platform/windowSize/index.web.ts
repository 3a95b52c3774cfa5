import { Dimensions, useWindowDimensions } from 'react-native';
import type { GetWindowSize, UseWindowSize } from './types';

export const useWindowSize: UseWindowSize = useWindowDimensions;

export const getWindowSize: GetWindowSize = () => Dimensions.get('window');
