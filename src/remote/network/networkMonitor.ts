/**
 * Knows whether requests can be sent now, and announces every change of the network.
 *
 * Only the connection counts, not whether the internet was found reachable: the system finds
 * that out by asking a host that whole countries block. Until the first reading the phone is
 * taken as connected, because a request tells soon enough.
 */
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { network } from '@/platform/network';
import type { NetworkState } from '@/platform/network/types';
import { announceAppPhases } from './appPhases';

export const NetworkStatus = { ONLINE: 'online', OFFLINE: 'offline' } as const;
export type NetworkStatus = (typeof NetworkStatus)[keyof typeof NetworkStatus];

interface MonitoredNetwork extends NetworkState {
  timestamp: number;
}

const EMITTER = 'NetworkMonitor';
const log = logger(EMITTER);

const factsOf = ({ isConnected, isInternetReachable, type, details }: NetworkState): string =>
  JSON.stringify([isConnected, isInternetReachable, type, details]);

class ConnectionMonitor {
  private state: MonitoredNetwork | null = null;
  private stops: ReadonlyArray<() => void> = [];

  /** Resolves with the first reading in; while it runs, a second call changes nothing. */
  async initialize(): Promise<void> {
    if (this.stops.length > 0) return;
    this.stops = [network.watch(this.follow), announceAppPhases(() => this.isNetworkAvailable())];
    try {
      await this.refreshNetworkState();
    } catch (cause) {
      log.warn('network.read.failed', {}, cause);
    }
  }

  getNetworkStatistics(): { isInitialized: boolean; status: NetworkStatus } {
    return {
      isInitialized: this.stops.length > 0,
      status: this.isNetworkAvailable() ? NetworkStatus.ONLINE : NetworkStatus.OFFLINE,
    };
  }

  getCurrentState(): MonitoredNetwork | null {
    return this.state;
  }

  isNetworkAvailable(): boolean {
    return this.state?.isConnected ?? true;
  }

  /** Asks the system anew; fails when it does not tell. */
  async refreshNetworkState(): Promise<MonitoredNetwork> {
    return this.follow(await network.read());
  }

  cleanup(): void {
    for (const stop of this.stops) stop();
    this.stops = [];
    this.state = null;
  }

  private readonly follow = (read: NetworkState): MonitoredNetwork => {
    const before = this.state;
    const state = { ...read, timestamp: Date.now() };
    // A reading that was asked for before the monitor stopped is answered, but not remembered.
    if (this.stops.length === 0) return state;
    const wasConnected = this.isNetworkAvailable();
    this.state = state;
    if (before && factsOf(before) === factsOf(state)) return state;
    if (state.isConnected !== wasConnected) {
      globalEventEmitter.emit(state.isConnected ? Events.NETWORK_ONLINE : Events.NETWORK_OFFLINE, state, EMITTER);
    }
    if (before || !state.isConnected) globalEventEmitter.emit(Events.NETWORK_CHANGED, state, EMITTER);
    return state;
  };
}

export const NetworkMonitor = new ConnectionMonitor();

declare module '@/core/events/bus' {
  interface EventPayloads {
    [Events.NETWORK_CHANGED]: Partial<MonitoredNetwork> & { isConnected: boolean };
  }
}
