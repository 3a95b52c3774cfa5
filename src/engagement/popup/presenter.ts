/** Turns an engagement into what the person sees of it. */
import { toCard } from '@/actions/routes';
import { ActionObject, EngageAction, InteractAction } from '@/actions/vocabulary';
import { Events } from '@/core/events/catalogue';
import { translate } from '@/core/i18n/translate';
import {
  asText,
  filledText,
  getField,
  getText,
  getValue,
  isObject,
  objectsIn,
  type PlainObject,
} from '@/core/util/objects';
import { cleanName } from '@/core/util/text';
import type { BrandStyleConfig } from '@/data/records/cards/brand';
import { type Answer, type AnsweringServices, firstIdOf, giveAnswer } from '../service/answers';
import type { Engage, EngagementAnswer } from '../service/engagement';
import type { PopUp, PopUpButton } from './popUp';

const EMITTER = 'EngagementPresenter';
const KINDS: readonly unknown[] = ['card', 'offer', 'reward'];
const JOINING: readonly unknown[] = ['register', undefined];

const isKind = (object: unknown): object is PopUp['kind'] => KINDS.includes(object);

function readPerson(person: unknown): PopUp['sharer'] {
  const name = filledText(getValue(person, 'name'));
  return name ? { name: cleanName(name), imageUrl: filledText(getValue(person, 'imageUrl')) } : undefined;
}

function readWelcomeOffer(offer: unknown): PopUp['welcomeOffer'] {
  const name = filledText(getValue(offer, 'name')) ?? filledText(getValue(offer, 'summary')) ?? '';
  const imageUrl = filledText(getValue(offer, 'imageUrl'));
  return name || imageUrl ? { name, imageUrl } : undefined;
}

const sharerOf = ({ data }: Engage): PopUp['sharer'] =>
  readPerson(getValue(data, 'options.sharer')) ?? readPerson(data.sharer);
const brandOf = ({ data }: Engage): PopUp['brand'] => ({
  name: getText(data, 'avatarName') ?? '',
  imageUrl: getText(data, 'avatarImage'),
});
/** As the card's program has it. */
const styleOf = ({ data }: Engage): BrandStyleConfig | undefined =>
  isObject(data.brandStyle) ? (data.brandStyle as BrandStyleConfig) : undefined;

/** A brand's own card that has still to be registered is no pop-up, but the way to its form. */
function inviteToRegister(services: AnsweringServices, engage: Engage): boolean {
  const options = getField(engage.data, 'options', 'object') ?? {};
  const cardId = engage.cardId ?? firstIdOf(engage);
  const masterId = getText(engage.data, 'masterId');
  const isInvitation =
    engage.object === 'card' &&
    options.managed === true &&
    typeof options.toAccept === 'boolean' &&
    JOINING.includes(options.step);
  if (!isInvitation || !cardId || !masterId) return false;
  const { name, imageUrl } = brandOf(engage);
  const request = {
    cardId,
    masterId,
    personId: services.personService.getPersonId(),
    brand: { name: name || translate('card.one'), logoUrl: imageUrl },
    brandStyle: styleOf(engage),
    welcomeOffer: options.welcomeOffer as never,
    memberCount: getField(options, 'memberCount', 'number'),
    trigger: 'zarbo',
    mode: 'complete',
    cancelable: false,
    toAccept: options.toAccept === true,
    sharer: sharerOf(engage),
  } as const;
  services.eventEmitter.emit(Events.CARD_ZARBO_ACCEPT, request, EMITTER);
  return true;
}

function buttonsOf(services: AnsweringServices, engage: Engage): readonly PopUpButton[] {
  const { data, object, cardId } = engage;
  const id = firstIdOf(engage);
  const button = (text: string, answer: Answer, more: EngagementAnswer = {}, leadsTo?: PopUpButton['leadsTo']) => ({
    text,
    leadsTo,
    onPress: () => giveAnswer(services, engage, answer, more),
  });
  const own = getValue(data, 'options.buttons');
  if (Array.isArray(own) && own.length > 0) {
    const answers: Readonly<Record<string, Answer>> = { accept: 'accepted', decline: 'declined' };
    return objectsIn(own).map(({ text, action }) =>
      button(filledText(text) ?? translate('buttons.ok'), answers[String(action)] ?? 'closed'),
    );
  }
  const leaving = { skipRediscovery: true };
  if (object === 'offer' || object === 'reward') {
    const target =
      object === 'offer'
        ? { route: 'OfferDetail', params: { offerId: id, cardId } }
        : {
            route: 'RewardDetail',
            params: { rewardSetId: id, cardId, initialLevelIndex: getField(data, 'levelIndex', 'number') ?? 0 },
          };
    return [
      button(translate('buttons.view'), 'accepted', id ? leaving : {}, id ? target : undefined),
      button(translate('buttons.later'), 'declined'),
    ];
  }
  if (object === 'card' && cardId) {
    const isNew = getValue(data, 'options.step') === 'register';
    // The button is a yes, after which a friend can't have the gift back.
    const looks = sharerOf(engage) ? 'card.steps.register.acceptButton' : 'card.view';
    const text = translate(isNew ? 'engagement.dialogs.addToMyCards' : looks);
    return [
      button(text, 'accepted', leaving, toCard(cardId)),
      button(translate('engagement.dialogs.notNow'), 'closed', { sessionDismiss: true }),
    ];
  }
  return [button(translate('buttons.ok'), 'accepted')];
}

/** Nothing when the person is led to a form instead, or when there is nothing to tell them. */
export function presentPopUp(services: AnsweringServices, engage: Engage): PopUp | null {
  if (inviteToRegister(services, engage)) return null;
  const { data, object, issuedAt } = engage;
  const options = getField(data, 'options', 'object') ?? {};
  const image = getField(data, 'image', 'object') ?? {};
  const value = image.value ?? undefined;
  const kind = isKind(object) ? object : 'other';
  const title = getText(data, 'title');
  const picture = [image.source, image.front, options.imageSource, options.imageFront].map(filledText).find(Boolean);
  if (kind === 'other' && !title && !picture) return null;
  return {
    kind,
    contentId: firstIdOf(engage),
    masterId: getText(data, 'masterId'),
    brandStyle: styleOf(engage),
    brand: brandOf(engage),
    sharer: sharerOf(engage),
    // A card bears its holder's name, which is no news to them.
    title: object === 'card' ? undefined : title,
    picture,
    value: value === undefined ? undefined : String(value),
    amount: getField(data, 'amount', 'number') ?? getField(options, 'amount', 'number') ?? 1,
    welcomeOffer: readWelcomeOffer(options.welcomeOffer),
    issuedAt,
    buttons: buttonsOf(services, engage),
  };
}

/** The command that shows a brand's page in a sheet. */
export function presentApplet({ engageId, data }: Engage): PlainObject {
  const options = getField(data, 'options', 'object') ?? {};
  const hasHandle = getField(options, 'showCloseButton', 'flag') ?? true;
  const enablePanDownToClose = getField(options, 'cancelable', 'flag') ?? true;
  const applet = { ...options, id: engageId, param: options.data ?? options.param };
  return {
    object: ActionObject.INTERACT,
    action: InteractAction.BOTTOMMODAL,
    data: { applet, options: { ...options, hideHandle: !hasHandle, enablePanDownToClose } },
  };
}

/** The command that has the person prove who they are. */
export const presentAuth = ({ data }: Engage): PlainObject => ({
  object: ActionObject.ENGAGE,
  action: EngageAction.AUTH,
  data: getField(data, 'options', 'object') ?? {},
});

/** Pages and links ask for a rating, too: only what is known is taken over. */
export function readRatingOptions(options: unknown) {
  const minRating = getField(options, 'minRating', 'number');
  return {
    // For whoever asks again.
    reminderDelay: getField(options, 'reminderDelay', 'number'),
    maxReminders: getField(options, 'maxReminders', 'number'),
    minRating: minRating !== undefined && minRating >= 1 && minRating <= 5 ? Math.round(minRating) : 4,
    showFeedbackForm: getField(options, 'showFeedbackForm', 'flag') ?? true,
    redirectToStore: getField(options, 'redirectToStore', 'flag') ?? true,
  };
}

/** Of all records that it is about. */
export const idsOf = ({ data }: Pick<Engage, 'data'>): readonly string[] =>
  (getField(data, 'ids', 'list') ?? []).flatMap((id) => asText(id) ?? []);
