import NetInfo, { type NetInfoState } from '@react-native-community/netinfo';
import type { Network, NetworkState } from './types';

const toState = ({ isConnected, isInternetReachable, type }: NetInfoState): NetworkState => ({
  isConnected: isConnected === true,
  isInternetReachable,
  type,
});

export const network: Network = {
  read: async () => toState(await NetInfo.fetch()),
  watch: (listener) => NetInfo.addEventListener((state) => listener(toState(state))),
};
