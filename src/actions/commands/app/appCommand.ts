/** "app": leads the person somewhere, and asks for what the whole app does: synchronise, update. */

import { OS } from '@/core/device/deviceFacts';
import { messageOr } from '@/core/errors/caught';
import { Events } from '@/core/events/catalogue';
import { isDoneWithin } from '@/core/util/timing';
import { getCurrentAppVersion, isVersionBelow } from '@/core/version/compareVersions';
import { readAddress } from '@/platform/address';
import { readColorScheme } from '@/platform/colorScheme';
import { openLink } from '@/shared/openLink';
import { openStoreListing } from '@/shared/ui/dialogs/storePage';
import { isOutsider } from '../../asker';
import { BaseActionCommand } from '../../command/baseCommand';
import { type CommandData, flagIn, listIn, memberIn, recordIn, textIn } from '../../command/data';
import { done, failed } from '../../command/results';
import type { CommandServices } from '../../command/services';
import { type CommandHandler, verb } from '../../command/verb';
import type { CommandResult } from '../../types';
import { ActionObject, AppAction } from '../../vocabulary';
import { followPath } from './navigationPath';

interface Services extends CommandServices {
  engageService: {
    /** Forgets that the person has put an update off. */
    clearUpdateDismissal(): void;
    nextEngage(context: string, options: { includeCards: boolean }): Promise<unknown>;
  };
}

/** The next step of a chain should find the screen there, but a navigation may also change nothing. */
const NAVIGATION_MS = 400;

const FAILURES: Readonly<Record<string, readonly [code: string, message: string]>> = {
  [AppAction.NAVTO]: ['NAVIGATION_ERROR', 'Navigation failed'],
  [AppAction.COLORSCHEME]: ['COLORSCHEME_ERROR', 'Color scheme failed'],
  [AppAction.UPDATE]: ['UPDATE_ERROR', 'Update failed'],
  [AppAction.SYNC]: ['SYNC_ERROR', 'Sync failed'],
  [AppAction.UPGRADE]: ['UPGRADE_ERROR', 'Upgrade primer failed'],
};

function readParams(data: CommandData): CommandData | undefined {
  if (memberIn(data, 'params') === undefined) return undefined;
  const params = recordIn(data, 'params');
  if (params) return params;
  const wanted = textIn(data, 'params') !== undefined ? 'valid JSON object' : 'object or JSON string';
  throw new Error(`Invalid params: must be ${wanted}`);
}

export class AppActionCommand extends BaseActionCommand<Services> {
  readonly object = ActionObject.APP;
  protected override readonly verbTable = () => import('./appVerbs');

  private readonly navigate: CommandHandler = async (data, run) => {
    if (listIn(data, 'route')) return followPath(data, run, this.services);
    if (memberIn(data, 'route') === undefined) throw new Error('Invalid data: route property is required');
    const route = textIn(data, 'route');
    if (route === undefined) throw new Error('Invalid data: route must be a string or array');
    const params = readParams(data);
    const screen = textIn(data, 'screen');
    const title = textIn(data, 'title');

    let stopWaiting = (): void => undefined;
    const completed = new Promise<void>((resolve) => {
      stopWaiting = this.services.eventEmitter.once(Events.ENGAGE_NAVIGATION_COMPLETED, () => resolve());
    });
    const source = { sourceWidgetId: 'app-action-navto', sourceWidgetKind: 'action' };
    const target = {
      route,
      screen,
      title,
      params,
      metadata: params,
      directNav: true,
      asker: run.command.context?.asker,
    };
    this.publish(Events.NAVIGATION_REQUESTED, { ...source, ...target });
    await isDoneWithin(NAVIGATION_MS, completed);
    stopWaiting();
    return done({ action: AppAction.NAVTO, route, screen, params, title, navigated: true });
  };

  private readonly tellColorScheme: CommandHandler = () =>
    done({ action: AppAction.COLORSCHEME, colorScheme: readColorScheme() ?? 'light' });

  private readonly openStore: CommandHandler = async (_data, { command, reach }) => {
    const { to: named } = reach((data) => readAddress(textIn(data, `${OS}.link`) ?? ''));
    const given = isOutsider(command.context?.asker) ? undefined : named;
    if (given) await openLink(given, command.context);
    const link = given || (await openStoreListing());
    return done({ action: AppAction.UPDATE, link, platform: OS, opened: true });
  };

  private readonly synchronize: CommandHandler = () => {
    this.publish(Events.SYNC_ALL_REQUESTED, {});
    return done({ action: AppAction.SYNC, triggered: true });
  };

  private readonly offerUpdate: CommandHandler = async (data) => {
    const action = AppAction.UPGRADE;
    const latestVersion = textIn(data, 'latestVersion');
    const force = flagIn(data, 'force') ?? false;
    if (!latestVersion) return this.explain('MISSING_FIELD', 'latestVersion required for upgrade primer', action);
    const current = getCurrentAppVersion();
    if (!isVersionBelow(current, latestVersion)) return done({ action, latestVersion, force, skipped: true });
    const { engageService } = this.services;
    if (force) engageService.clearUpdateDismissal();
    this.publish(Events.UPDATE_AVAILABLE, { type: 'recommended', current, latest: latestVersion });
    await engageService.nextEngage('*', { includeCards: false });
    return done({ action, latestVersion, force });
  };

  readonly handlers = {
    [AppAction.NAVTO]: verb(this.navigate),
    [AppAction.COLORSCHEME]: verb(this.tellColorScheme),
    [AppAction.SYNC]: verb(this.synchronize),
    [AppAction.UPDATE]: verb(this.openStore),
    [AppAction.UPGRADE]: verb(this.offerUpdate),
  };

  protected override fail(action: string, cause: unknown): CommandResult {
    const [code, message] = FAILURES[action] ?? ['APP_ERROR', 'App action failed'];
    return this.explain(code, `${message}: ${messageOr(cause)}`, action);
  }

  private explain(code: string, message: string, action: string): CommandResult {
    return failed(code, message, { action }, { category: 'system' });
  }
}
