/** "track": what pages and codes want to have noted: a line in the log, an event, a failure of their own. */
import { EventSource } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { getText, isError, isObject, type PlainObject } from '@/core/util/objects';
import { toDisplayString } from '@/core/util/text';
import { BaseActionCommand } from '../../command/baseCommand';
import { type CommandData, memberIn, textIn } from '../../command/data';
import { shownTextIn } from '../../command/displayText';
import { done } from '../../command/results';
import { type CommandHandler, verb } from '../../command/verb';
import { ActionObject, TrackAction } from '../../vocabulary';

const GRAVE = ['critical', 'high'];
const log = logger('BaseActionCommand');

function describedBy(report: PlainObject): Error {
  const error = new Error(getText(report, 'message') ?? toDisplayString(report));
  const { name = error.name, stack = error.stack } = { name: getText(report, 'name'), stack: getText(report, 'stack') };
  return Object.assign(error, { name, stack });
}

/** A page reports its failures in whatever form it has them. */
function errorOf(reported: unknown): Error | undefined {
  if (reported === undefined || reported === null) return undefined;
  if (isError(reported)) return reported;
  if (isObject(reported)) return describedBy(reported);
  const isPlain = ['string', 'number', 'boolean', 'bigint'].includes(typeof reported);
  return new Error(isPlain ? String(reported) : 'unknown error');
}

const aboutIn = (data: CommandData) => ({
  topic: memberIn(data, 'topic'),
  priority: memberIn(data, 'priority'),
  source: 'action',
});

export class TrackActionCommand extends BaseActionCommand {
  readonly object = ActionObject.TRACK;
  protected override readonly verbTable = () => import('./trackVerbs');

  private readonly note: CommandHandler = (data) => {
    log.info(shownTextIn('track.log', data, 'message'), aboutIn(data));
    return done({ action: TrackAction.LOG, logged: true });
  };

  private readonly announce: CommandHandler = (data, { command }) => {
    const eventName = memberIn(data, 'name');
    const [eventData, eventDefn] = [memberIn(data, 'data'), memberIn(data, 'defn')];
    this.publish(Events.ACTION_EXECUTED, {
      source: EventSource.SYSTEM,
      eventName,
      eventData,
      eventDefn,
      // Campaigns count by it, and anybody can have written it.
      asker: command.context?.asker,
    });
    return done({ action: TrackAction.EVENT, eventName });
  };

  private readonly watch: CommandHandler = (data) => {
    const error = errorOf(memberIn(data, 'error'));
    const line = `[Actions]track.watch: ${shownTextIn('track.watch', data, 'message')}`;
    const context = { code: 'applet_runtime_error', data: memberIn(data, 'data'), ...aboutIn(data) };
    const isGrave = error !== undefined || GRAVE.includes(textIn(data, 'priority') ?? '');
    if (isGrave) log.error(line, context, error);
    else log.warn(line, context);
    return done({ action: TrackAction.WATCH, watched: true });
  };

  readonly handlers = {
    [TrackAction.LOG]: verb(this.note),
    [TrackAction.EVENT]: verb(this.announce),
    [TrackAction.WATCH]: verb(this.watch),
  };
}
