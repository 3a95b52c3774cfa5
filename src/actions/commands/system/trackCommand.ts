/** "track": what pages and codes want to have noted: a line in the log, an event, a failure of their own. */
import { EventSource } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { getText, isError, isObject, type PlainObject } from '@/core/util/objects';
import { toDisplayString } from '@/core/util/text';
import { BaseActionCommand } from '../../command/baseCommand';
import { coerceStringField } from '../../command/displayText';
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

export class TrackActionCommand extends BaseActionCommand {
  readonly object = ActionObject.TRACK;
  protected override readonly verbTable = () => import('./trackVerbs');

  private readonly note: CommandHandler = ({ message, topic, priority }) => {
    log.info(coerceStringField('track.log', 'message', message), { topic, priority, source: 'action' });
    return done({ action: TrackAction.LOG, logged: true });
  };

  private readonly announce: CommandHandler = ({ name: eventName, data: eventData, defn: eventDefn }) => {
    this.publish(Events.ACTION_EXECUTED, { source: EventSource.SYSTEM, eventName, eventData, eventDefn });
    return done({ action: TrackAction.EVENT, eventName });
  };

  private readonly watch: CommandHandler = ({ message, error: reported, data, topic, priority }) => {
    const error = errorOf(reported);
    const line = `[Actions]track.watch: ${coerceStringField('track.watch', 'message', message)}`;
    const context = { code: 'applet_runtime_error', data, topic, priority, source: 'action' };
    const isGrave = error !== undefined || GRAVE.includes(toDisplayString(priority));
    if (isGrave) log.error(line, context, error);
    else log.warn(line, context);
    return done({ action: TrackAction.WATCH, watched: true });
  };

  readonly handlers = {
    [TrackAction.LOG]: verb('anyone', this.note),
    [TrackAction.EVENT]: verb('anyone', this.announce),
    [TrackAction.WATCH]: verb('anyone', this.watch),
  };
}
