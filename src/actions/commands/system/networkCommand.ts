/** "network": tells what the phone knows of its connection. */
import { messageOr } from '@/core/errors/caught';
import { NetworkMonitor } from '@/remote/network/networkMonitor';
import { BaseActionCommand } from '../../command/baseCommand';
import { done, failed } from '../../command/results';
import { type CommandHandler, verb } from '../../command/verb';
import type { CommandResult } from '../../types';
import { ActionObject, NetworkAction } from '../../vocabulary';

export class NetworkActionCommand extends BaseActionCommand {
  readonly object = ActionObject.NETWORK;
  protected override readonly verbTable = () => import('./networkVerbs');

  private readonly describe: CommandHandler = async () => {
    const {
      isConnected,
      isInternetReachable,
      type,
      details = {},
      timestamp,
    } = await NetworkMonitor.refreshNetworkState();
    return done({
      action: NetworkAction.INFO,
      isConnected,
      isInternetReachable: isInternetReachable ?? false,
      connectionType: type,
      serverConnected: isConnected && Boolean(isInternetReachable),
      authenticated: false,
      ssid: details.ssid ?? '',
      ipAddress: details.ipAddress ?? '',
      subnet: details.subnet ?? '',
      isConnectionExpensive: details.isConnectionExpensive ?? false,
      cellularDisabled: false,
      cellularGeneration: details.cellularGeneration ?? '',
      timestamp,
    });
  };

  readonly handlers = { [NetworkAction.INFO]: verb(this.describe) };

  protected override fail(action: string, cause: unknown): CommandResult {
    const traits = { category: 'network', severity: 'medium', retryable: true } as const;
    return failed('NETWORK_ERROR', `Network info failed: ${messageOr(cause)}`, { action }, traits);
  }
}
