import { NETWORK } from '@/core/errors/codes';
import { NetworkMonitor } from './networkMonitor';

/** The code of what to tell somebody who was led to a record that the phone doesn't have. */
export const whyMissing = (): string =>
  NetworkMonitor.isNetworkAvailable() ? NETWORK.REQUEST_NOT_FOUND : NETWORK.NETWORK_OFFLINE;
