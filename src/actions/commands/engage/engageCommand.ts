/** "engage": asks the person something that leads on, and lets engagements come. */
import { messageOr } from '@/core/errors/caught';
import { Events } from '@/core/events/catalogue';
import { translate } from '@/core/i18n/translate';
import { logger } from '@/core/log/logger';
import { getField, getValue } from '@/core/util/objects';
import type { Card } from '@/data/records/cards/card';
import { BiometricService } from '@/data/secure/biometrics';
import { isOutsider } from '../../asker';
import { BaseActionCommand, type CommandContext, type CommandRun } from '../../command/baseCommand';
import { asWritten, type CommandData, flagIn, listIn, memberIn, recordIn, recordsIn, textIn } from '../../command/data';
import { done, failed, isDeferred } from '../../command/results';
import { type CommandHandler, cardOf, verb, verbOn } from '../../command/verb';
import type { CommandResult, ResolvedActionContext } from '../../types';
import { ActionObject, EngageAction } from '../../vocabulary';
import { requestReview } from './storeReview';
import { type CheckInServices, checkIn } from './ticketCheckIn';

interface Services extends CheckInServices {
  /** Runs what the person has chosen, after the command has answered. */
  actionService: { start(command: object, context: ResolvedActionContext): Promise<void> };
}

const PERMISSIONS: readonly string[] = ['notifications', 'location', 'camera'];

const FAILURES: Readonly<Record<string, readonly [code: string, message: string]>> = {
  [EngageAction.DIALOG]: ['DIALOG_ERROR', 'Dialog failed'],
  [EngageAction.OPTIONSDIALOG]: ['DIALOG_ERROR', 'Options dialog failed'],
  [EngageAction.CHECKIN]: ['CHECKIN_ERROR', 'Checkin failed'],
  [EngageAction.NEXT]: ['NEXT_ERROR', 'Next engagement failed'],
  [EngageAction.AUTH]: ['AUTH_ERROR', 'Authentication failed'],
  [EngageAction.RATEAPP]: ['RATE_ERROR', 'Rate app failed'],
  [EngageAction.ACTION]: ['ACTION_ERROR', 'Generic action failed'],
  [EngageAction.PRIMER]: ['PRIMER_ERROR', 'Primer failed'],
};

const log = logger('EngageActionCommand');

const explain = (code: string, message: string, action: string): CommandResult =>
  failed(code, message, { action }, { category: 'business' });

const invalid = (label: string, action: string): CommandResult =>
  explain('VALIDATION_ERROR', `Invalid ${label} data structure`, action);

export class EngageActionCommand extends BaseActionCommand<Services> {
  readonly object = ActionObject.ENGAGE;
  protected override readonly verbTable = () => import('./engageVerbs');

  private readonly showDialog: CommandHandler = async (data, run) => {
    const { context, shown: texts } = run;
    const message = textIn(texts, 'message');
    if (message === undefined) return invalid('dialog', EngageAction.DIALOG);
    const cancelable = flagIn(data, 'cancelable') ?? false;
    const title = textIn(texts, 'title') ?? '';
    const buttons = recordsIn(data, 'buttons');
    if (buttons.length === 0) {
      this.publish(Events.UI_DIALOG_SHOW, { title, message, buttons, cancelable }, run);
      return done({ dispatched: true });
    }
    const shown = buttons.map((button) => ({ text: memberIn(button, 'text'), style: memberIn(button, 'style') }));
    const answer = await this.ask(Events.UI_DIALOG_SHOW, { title, message, buttons: shown, cancelable }, run);
    const { buttonIndex, dismissed } = answer;
    const button = dismissed ? undefined : buttons[Number(buttonIndex)];
    if (button) this.followUp(button, context);
    const selectedOption = button && shown[buttons.indexOf(button)];
    return done({ selectedIndex: button ? buttonIndex : null, selectedOption, dismissed });
  };

  private readonly showOptions: CommandHandler = async (data, run) => {
    const { context } = run;
    const dismissible = flagIn(data, 'dismissible') ?? true;
    if (memberIn(data, 'options') && !listIn(data, 'options')) {
      return invalid('options dialog', EngageAction.OPTIONSDIALOG);
    }
    const options = recordsIn(data, 'options');
    const request = {
      title: textIn(data, 'title'),
      message: memberIn(data, 'message'),
      options,
      dismissible,
      cardId: context.card?.id,
      masterId: context.cardMaster?.id,
    };
    const { selectedIndex, dismissed } = await this.ask(Events.UI_OPTIONS_DIALOG_SHOW, request, run);
    const option = dismissed ? undefined : options[Number(selectedIndex ?? Number.NaN)];
    if (option) this.followUp(option, context);
    const selectedOption = option && { title: memberIn(option, 'title'), value: memberIn(option, 'value') };
    return done({ selectedIndex, selectedOption, dismissed });
  };

  private readonly enter = async (data: CommandData, run: CommandRun, card: Card | undefined) => {
    const isComplete = [textIn(data, 'placeId'), recordIn(data, 'spot'), recordIn(data, 'ticket')].some(
      (given) => given !== undefined,
    );
    if (!isComplete) return invalid('checkin', EngageAction.CHECKIN);
    return (await checkIn(data, run, card, this.services)) ?? this.askToScan(EngageAction.CHECKIN);
  };

  private readonly findNext: CommandHandler = async (data, { context }) => {
    const cardId = textIn(data, 'cardId') ?? context.card?.id;
    const about = { cardId, userId: this.services.personService.getPerson()?.id ?? '' };
    const includeCards = flagIn(data, 'includeCards') ?? true;
    const answer = await this.services.engageService.nextEngage(about, { includeCards });
    const found = getField(answer, 'success', 'flag') ?? false;
    return { success: found, data: { found, cardId, reason: getValue(answer, 'reason') } };
  };

  /** The phone's own question speaks in the app's name, so only the app's words stand there. */
  private readonly authenticate: CommandHandler = async (data, run) => {
    const isOthers = isOutsider(run.command.context?.asker);
    const identify = translate('actions.identify', { brand: await this.nameAsker(run) });
    const { success, biometryType, error } = await BiometricService.authenticate({
      promptMessage: isOthers ? identify : textIn(data, 'title'),
      fallbackPromptMessage: isOthers ? identify : textIn(data, 'message'),
      cancelButtonText: isOthers ? translate('buttons.cancel') : textIn(data, 'confirm'),
    });
    if (success) return done({ authenticated: true, biometryType });
    return explain('AUTH_ERROR', error || 'Authentication failed', EngageAction.AUTH);
  };

  private readonly rateApp: CommandHandler = async (data) => {
    const native = await requestReview();
    if (native) return done({ native, fallback: false });
    const action = EngageAction.RATEAPP;
    const engageId = `rateapp_${Date.now()}`;
    const engagement = {
      engageId,
      action,
      object: ActionObject.ENGAGE,
      type: action,
      props: recordIn(data, 'options') ?? {},
    };
    this.publish(Events.ENGAGEMENT_READY, engagement);
    return done({ native, fallback: true, engageId });
  };

  private readonly runNested: CommandHandler = async (data, { context, actions }) => {
    const object = textIn(data, 'object') || ActionObject.ENGAGE;
    const action = textIn(data, 'action') || EngageAction.DIALOG;
    const nested = { object, action, data: recordIn(data, 'data') ?? {} };
    const result = await actions.execute(
      { ...nested, context: memberIn(data, 'context'), options: recordIn(data, 'options') },
      context,
    );
    const { success, error, uiActions } = result;
    const answer = { nestedAction: `${object}.${action}`, result: result.data };
    return { success, error, uiActions, data: { ...answer, ...(isDeferred(result) && { deferred: true }) } };
  };

  private readonly showPrimer: CommandHandler = (data, { command }) => {
    const [permission = '', variant = 'push'] = [textIn(data, 'permission'), textIn(data, 'variant')];
    const force = memberIn(data, 'force') === undefined ? false : flagIn(data, 'force');
    if (!PERMISSIONS.includes(permission) || force === undefined) return invalid('primer', EngageAction.PRIMER);
    const engageId = `primer_${permission}_${variant}_${Date.now()}`;
    const type = EngageAction.PRIMER;
    const resumeAction = recordIn(data, 'resumeAction');
    const { asker } = command.context ?? {};
    // Somebody who has said no isn't asked again for others.
    const asked = { permission, variant, force: force && !isOutsider(asker), resumeAction, asker };
    const engagement = { ...asked, engageId, type, action: type, object: permission, props: {} };
    this.publish(Events.ENGAGEMENT_READY, engagement);
    return done({ dispatched: true, engageId });
  };

  readonly handlers = {
    [EngageAction.DIALOG]: verb(this.showDialog),
    [EngageAction.OPTIONSDIALOG]: verb(this.showOptions),
    [EngageAction.CHECKIN]: verbOn(cardOf, this.enter),
    [EngageAction.NEXT]: verb(this.findNext),
    [EngageAction.AUTH]: verb(this.authenticate),
    [EngageAction.RATEAPP]: verb(this.rateApp),
    [EngageAction.ACTION]: verb(this.runNested),
    [EngageAction.PRIMER]: verb(this.showPrimer),
  };

  protected override fail(action: string, cause: unknown): CommandResult {
    const [code, message] = FAILURES[action] ?? ['ENGAGE_ERROR', 'Engage action failed'];
    return explain(code, `${message}: ${messageOr(cause, 'Unknown error occurred')}`, action);
  }

  /** What a choice leads to begins when the command has answered, and nobody waits for it. */
  private followUp(choice: CommandData, context: CommandContext): void {
    const { onPress } = asWritten(choice);
    const actions = listIn(choice, 'actions') ?? [];
    const chain = actions.length > 0 ? { actions } : recordIn(choice, 'action');
    const run = async (): Promise<unknown> => {
      if (chain) return this.services.actionService.start({ data: {}, ...chain }, context);
      return typeof onPress === 'function' ? onPress() : undefined;
    };
    run().catch((cause: unknown) => log.warn('dialog.followup.failed', {}, cause));
  }
}
