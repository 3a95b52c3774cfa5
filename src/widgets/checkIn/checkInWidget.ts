/**
 * Checks the person in at a store, or in for a shift, and out again. What that takes (a tag to hold the
 * phone to, a code) are actions that the brand has put together.
 */
import { detachCard, detachCardMaster } from '@/actions/detach';
import { isFailureKnown, showUIActions } from '@/actions/uiActions';
import { ActionObject, LocationAction } from '@/actions/vocabulary';
import { NFC } from '@/core/errors/codes';
import { Events } from '@/core/events/catalogue';
import { translate } from '@/core/i18n/translate';
import { logger } from '@/core/log/logger';
import { formatDateTime } from '@/core/time/formatDateTime';
import { getField, getText, getValue, isObject, objectsIn, type PlainObject } from '@/core/util/objects';
import { decodeJWT } from '@/data/auth/jwt';
import type { Place } from '@/data/records/places/place';
import { CredentialKind } from '@/data/secure/appCredentials';
import { type Spot, SpotErrorCode, type SpotSession } from '@/location/spots/types';
import { ToastPosition } from '@/shared/ui/overlays/overlayManager';
import { showSystemDialog } from '@/shared/ui/overlays/showSystemDialog';
import { showInfoToast } from '@/shared/ui/overlays/toasts';
import type { ActionWidgetServices } from '../action/actionWidget';
import { LedWidget } from '../action/ledWidget';
import type { WidgetContext } from '../types';
import { WidgetIconStyle } from '../vocabulary';

const log = logger('CheckInWidget');
/** The person knows that the phone has no reader, or that it is off. */
const NO_READER: readonly unknown[] = [NFC.NFC_NOT_SUPPORTED, NFC.NFC_NOT_ENABLED];

/** Of no use to whoever hears that somebody has left. */
const NOT_OF_STAFF: readonly string[] = ['roles', 'widgets', 'email', 'emailVerified'];

interface Services extends ActionWidgetServices {
  cardService: ActionWidgetServices['cardService'] & {
    getCredentials(cardId: string, kind: CredentialKind, provider: string): Promise<PlainObject>;
  };
  placeRepository: { findById(id: string): Promise<Pick<Place, 'name'> | null> };
  spotSessionManager: {
    getActiveSession(cardId: string): Promise<SpotSession | undefined>;
    getShiftSession(cardId: string): SpotSession | null;
  };
}

const isToday = (time: number): boolean => new Date(time).toDateString() === new Date().toDateString();

export class CheckInWidget extends LedWidget<Services> {
  override async initialize(): Promise<void> {
    await super.initialize();
    this.showState();
  }

  override async mergeContext(context: WidgetContext): Promise<void> {
    const wasCheckedIn = this.session !== undefined;
    await super.mergeContext(context);
    if (wasCheckedIn === (this.session !== undefined)) return;
    this.showState();
    this.announce();
  }

  /** Without actions a tap would do nothing. */
  override async qualify(): Promise<boolean> {
    const hasWayIn = this.actionsOf('checkIn').length > 0;
    const hasWayOut = this.session !== undefined && this.actionsOf('checkOut').length > 0;
    return (hasWayIn || hasWayOut) && super.qualify();
  }

  protected async open(): Promise<void> {
    const { session } = this;
    if (!session) await this.checkIn();
    else if (this.actionsOf('checkOut').length === 0) this.tellTime(session);
    else if (await this.isCheckOutWanted(session)) {
      // The person has just confirmed it, as if they had tapped the widget.
      this.isLedTo = false;
      await this.checkOut(session);
    }
    this.onDone();
  }

  /** The time of their arrival. */
  override get hasOptions(): boolean {
    return this.session !== undefined;
  }

  override async onLongPress(): Promise<void> {
    if (!this.session) return;
    this.emit(Events.UI_HAPTIC_FEEDBACK, { type: 'impactMedium', reason: 'checkin_time' });
    this.tellTime(this.session);
  }

  private get isForShifts(): boolean {
    return this.definition.param.session === 'shift';
  }

  /** Where the person is checked in, on the side that the widget follows. */
  private get session(): Spot | undefined {
    return this.isForShifts ? this.context.shift : this.context.spot;
  }

  /** Actions can succeed and have led elsewhere: what counts is where the person is now. */
  private async findSession(): Promise<SpotSession | undefined> {
    const { spotSessionManager } = this.services;
    const { cardId } = this;
    return this.isForShifts
      ? (spotSessionManager.getShiftSession(cardId) ?? undefined)
      : spotSessionManager.getActiveSession(cardId);
  }

  /** Who works with this card, as the brand's credential says. */
  async getStaffData(cardId: string): Promise<PlainObject> {
    try {
      const { Authorization } = await this.services.cardService.getCredentials(cardId, CredentialKind.REMOTE, 'orvik');
      const token = typeof Authorization === 'string' ? Authorization.replace(/^Bearer /, '') : '';
      const user = getField(decodeJWT(token), 'user', 'object') ?? {};
      return Object.fromEntries(Object.entries(user).filter(([name]) => !NOT_OF_STAFF.includes(name)));
    } catch (cause) {
      log.warn('The credential of somebody who works there cannot be read', {}, cause);
      return {};
    }
  }

  private actionsOf(side: 'checkIn' | 'checkOut'): PlainObject[] {
    return objectsIn(getValue(this.ownParam, `${side}.actions`));
  }

  /** Brands describe the state, by its side; the app's own words say what a tap does. */
  private showState(): void {
    const { param } = this.definition;
    const side = this.session ? 'checkIn' : 'checkOut';
    const own = translate(this.session ? 'spot.checkOut' : 'spot.checkIn');
    this.updateLabel(getText(param, `${side}.label`) || own);
    const name = getText(param, `${side}.icon`);
    if (name) this.iconConfig = { style: WidgetIconStyle.ICON, props: { name } };
  }

  private async checkIn(): Promise<void> {
    if (!(await this.run(this.actionsOf('checkIn'), 'spot.checkInFailedTitle'))) return;
    const session = await this.findSession();
    if (session) this.emit(Events.WIDGET_CHECKIN, { cardId: this.cardId, spot: session.spot, manual: true });
  }

  /** The session is over by the time that the actions are done. */
  private async checkOut(session: Spot): Promise<void> {
    const actions = this.actionsOf('checkOut').map((action) =>
      action.object === ActionObject.LOCATION && action.action === LocationAction.REMOVESPOT
        ? { ...action, data: { ...(isObject(action.data) && action.data), placeId: session.placeId } }
        : action,
    );
    if (!(await this.run(actions, 'spot.checkOutFailedTitle')) || (await this.findSession())) return;
    const { cardId } = this;
    const duration = Date.now() - session.createdAt;
    const found = await this.getStaffData(cardId);
    const staff = Object.keys(found).length > 0 ? found : undefined;
    this.emit(Events.WIDGET_CHECKOUT, { cardId, spot: session, manual: true, duration, staff });
  }

  /** True once all is done, and not while an action still waits for a card. */
  private async run(
    actions: readonly PlainObject[],
    failureTitle: 'spot.checkInFailedTitle' | 'spot.checkOutFailedTitle',
  ): Promise<boolean> {
    const { card, cardMaster } = this.context;
    const spot = this.session;
    const context = { card: detachCard(card), cardMaster: detachCardMaster(cardMaster), ...(spot && { spot }) };
    const { actionService, eventEmitter } = this.services;
    const result = await actionService.executeMultiple(this.inName(actions), { stopOnError: true, context });
    const { success, data, error, uiActions } = result;
    showUIActions(uiActions, eventEmitter, 'CheckInWidget');
    // A code that was read may have refused.
    if (success && getValue(data, 'handled') !== false) return getValue(data, 'deferred') !== true;
    const isKnown = error ? isFailureKnown(result) || NO_READER.includes(error.code) : uiActions.length > 0;
    if (isKnown) return false;
    const isElsewhere = error?.code === SpotErrorCode.CARD_NOT_ALLOWED;
    const message = translate(isElsewhere ? 'spot.otherCard' : 'spot.nfcCheckInRetry');
    await showSystemDialog({ title: translate(failureTitle), message });
    return false;
  }

  /** By the place's own name: the spot's is whatever stands in the code that was scanned. */
  private async isCheckOutWanted({ placeId }: Spot): Promise<boolean> {
    const place = await this.services.placeRepository.findById(placeId);
    const chosen = await showSystemDialog({
      title: translate('spot.checkOutPrompt', { spotName: place?.name || translate('spot.thisPlace') }),
      buttons: [
        { title: translate('buttons.no'), style: 'cancel' },
        { title: translate('spot.checkOut'), style: 'destructive' },
      ],
    });
    return chosen === 1;
  }

  private tellTime({ createdAt }: Spot): void {
    const date = formatDateTime(createdAt).format(isToday(createdAt) ? 'LTX' : 'LYX');
    const options = { position: ToastPosition.TOP, duration: 3000, tag: 'checkin-time' };
    void showInfoToast(translate('spot.checkedInAt', { date }), options);
  }
}
