/** "permissions": asks the person for what a page or an action needs of the phone. */
import { messageOr } from '@/core/errors/caught';
import { Events } from '@/core/events/catalogue';
import { PERMISSION_FEATURES, type PermissionFeature, PermissionStatus } from '@/core/permissions/vocabulary';
import type { PlainObject } from '@/core/util/objects';
import type { Permission } from '@/data/records/device/permission';
import { PERMISSION_CONSTANTS, PermissionError } from '@/settings/permissions/permissionRepository';
import { BaseActionCommand, OWN_WORDS } from '../../command/baseCommand';
import { type CommandData, flagIn, memberIn, textIn } from '../../command/data';
import { done, type FailureTraits, failed } from '../../command/results';
import type { CommandServices } from '../../command/services';
import { type Verb, verb } from '../../command/verb';
import type { CommandResult } from '../../types';
import { ActionObject, PermissionAction } from '../../vocabulary';

interface PermissionCommandServices extends CommandServices {
  permissionRepository: {
    requestPermission(feature: PermissionFeature): Promise<boolean>;
    checkPermission(feature: PermissionFeature): Promise<Permission>;
  };
}

type PermissionHandler = (feature: PermissionFeature, data: CommandData, action: string) => Promise<CommandResult>;

/** What the answer says again of the question. */
const askedIn = (data: CommandData) => ({
  type: memberIn(data, 'type'),
  showRationale: memberIn(data, 'showRationale'),
});

const { APP_BACKGROUNDED, REQUEST_FAILED } = PERMISSION_CONSTANTS.ERRORS;
const TRAITS: FailureTraits = { category: 'permission', severity: 'medium', retryable: true };
/** The system doesn't ask for these any more: only its settings can help. */
const CLOSED: readonly string[] = [PermissionStatus.BLOCKED, PermissionStatus.UNAVAILABLE];

function explainThrown(cause: unknown, feature: PermissionFeature): CommandResult {
  const data = { action: PermissionAction.ASK, feature, granted: false };
  const why = messageOr(cause);
  if (!(cause instanceof PermissionError)) {
    return failed('UNEXPECTED_ERROR', `Unexpected error requesting ${feature} permission: ${why}`, data, TRAITS);
  }
  const { code: errorCode } = cause;
  const told = { ...data, errorCode };
  if (errorCode === APP_BACKGROUNDED) {
    const message = `Cannot request ${feature} permission while app is backgrounded`;
    return failed('APP_BACKGROUNDED', message, told, TRAITS);
  }
  return errorCode === REQUEST_FAILED
    ? failed('REQUEST_FAILED', `Failed to request ${feature} permission: ${why}`, told, TRAITS)
    : failed(errorCode, why, told, TRAITS);
}

export class PermissionActionCommand extends BaseActionCommand<PermissionCommandServices> {
  readonly object = ActionObject.PERMISSIONS;
  protected override readonly verbTable = () => import('./permissionVerbs');

  private readonly request: PermissionHandler = async (feature, data) => {
    const granted = await this.services.permissionRepository.requestPermission(feature);
    return done({ action: PermissionAction.REQUEST, feature, granted, ...askedIn(data) });
  };

  private readonly check: PermissionHandler = async (feature) => {
    const record = await this.services.permissionRepository.checkPermission(feature);
    const { status, options, grantedAt, revokedAt, lastChecked } = record;
    const found = { status, options: [...options], grantedAt, revokedAt, lastChecked };
    return done({ action: PermissionAction.CHECK, feature, ...found });
  };

  /** Unlike a request, a refusal is a failure with its reason, and a closed door leads to the settings. */
  private readonly insist: PermissionHandler = async (feature, data) => {
    const { permissionRepository } = this.services;
    const about = { action: PermissionAction.ASK, feature, ...askedIn(data) };
    try {
      if (await permissionRepository.requestPermission(feature)) return done({ ...about, granted: true });
      const { status } = await permissionRepository.checkPermission(feature);
      if (CLOSED.includes(status)) return await this.leadToSettings(feature, status);
      const refusal = { ...about, granted: false, status };
      return failed('PERMISSION_DENIED', `${feature} permission was denied`, refusal, TRAITS);
    } catch (cause) {
      return explainThrown(cause, feature);
    }
  };

  readonly handlers = {
    [PermissionAction.REQUEST]: this.forFeature(PermissionAction.REQUEST, this.explained(this.request)),
    [PermissionAction.CHECK]: this.forFeature(PermissionAction.CHECK, this.check),
    [PermissionAction.ASK]: this.forFeature(PermissionAction.ASK, this.explained(this.insist)),
  };

  private forFeature(action: string, handle: PermissionHandler): Verb {
    return verb(async (data) => {
      const feature = PERMISSION_FEATURES.find((known) => known === textIn(data, 'feature'));
      if (feature) return handle(feature, data, action);
      const message = `feature must be one of: ${PERMISSION_FEATURES.join(', ')} for ${this.object}.${action}`;
      const refused = { action, feature: memberIn(data, 'feature'), granted: false };
      // Pages ask for more than this phone knows of: to them that is a refusal like any other.
      return failed('PERMISSION_DENIED', message, refused, { ...TRAITS, retryable: false });
    });
  }

  /** Where it is wanted, a dialog says first what the permission is for, and asks for it itself. */
  private explained(handle: PermissionHandler): PermissionHandler {
    return async (feature, data, action) => {
      if (!flagIn(data, 'showRationale')) return handle(feature, data, action);
      const { granted, dismissed, status } = await this.showDialog(feature, 'rationale');
      const answer = { granted: Boolean(granted), dismissed: Boolean(dismissed), status };
      const told = { action, feature, rationaleShown: true, ...answer };
      return { success: answer.granted, data: told };
    };
  }

  private async leadToSettings(feature: PermissionFeature, status: string): Promise<CommandResult> {
    const answer = await this.showDialog(feature);
    const about = { action: PermissionAction.ASK, feature };
    if (answer.granted) return done({ ...about, granted: true, status: answer.status, recoveryUsed: true });
    const dismissed = Boolean(answer.dismissed);
    const message = dismissed
      ? `${feature} permission required but user dismissed the prompt`
      : `${feature} permission is ${status}. Please enable it in Settings.`;
    return failed('PERMISSION_BLOCKED', message, { ...about, status, dismissed }, TRAITS);
  }

  private showDialog(feature: PermissionFeature, mode?: 'rationale'): Promise<PlainObject> {
    const request = { modalType: 'permission', feature, mode, dismissable: true };
    return this.ask(Events.UI_MODAL_SHOW, request, OWN_WORDS);
  }
}
