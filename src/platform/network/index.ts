import NetInfo, { type NetInfoState } from '@react-native-community/netinfo';
import type { Network, NetworkState } from './types';

const toState = ({ isConnected, isInternetReachable, type, details }: NetInfoState): NetworkState => ({
  isConnected: isConnected === true,
  isInternetReachable,
  type,
  ...(details && { details }),
});

export const network: Network = {
  read: async () => toState(await NetInfo.fetch()),
  watch: (listener) => NetInfo.addEventListener((state) => listener(toState(state))),
};
