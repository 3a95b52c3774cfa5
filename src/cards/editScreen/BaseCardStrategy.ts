/**
 * What editing a card means, whoever's card it is: its form, how a save is written, how it goes. The two
 * kinds of cards differ in what stands below.
 */
import { type CardFormDefinition, resolveCardFormDefinition } from '@/cards/cardForm';
import { composeEditFormState, composeRegisterFormState } from '@/cards/cardFormState';
import { withOptionalNumber } from '@/cards/formScreen/cardNumberField';
import { type FaceChange, getChangedValues, getFaceFields, getFixedFields } from '@/cards/formScreen/cardValues';
import { confirmDeletion } from '@/cards/formScreen/questions';
import { cancelPendingCustomImageUpload, queueCustomCardImageUpload } from '@/cards/images/photoUploads';
import { DEFAULT_BARCODE_TYPE, resolveBarcodeType } from '@/core/barcodes/barcodeTypes';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { translate } from '@/core/i18n/translate';
import { logger } from '@/core/log/logger';
import { getPartyServices } from '@/core/services';
import { parseValueToDate } from '@/core/time/dateValues';
import { getText, isObject, type PlainObject } from '@/core/util/objects';
import { toPlainObject } from '@/data/records/base/stringified';
import type { Card } from '@/data/records/cards/card';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import type { Person } from '@/data/records/person/person';
import { getDisplayName } from '@/settings/person/names';

export interface CardEditInput {
  readonly card: Card;
  readonly master: CardMaster;
  readonly person: Person | null;
  readonly language: string;
}

export interface CardEdits extends FaceChange {
  readonly values: Readonly<PlainObject>;
}

export interface SavedCard {
  /** The screen's card is another one now: it leads to that one, and not back. */
  readonly isRegistered: boolean;
  readonly changes: Readonly<PlainObject>;
}

export interface CardEditLook {
  readonly headerTitle: string;
  readonly primaryButtonLabel: string;
  readonly showDeleteButton: boolean;
  readonly showImageSelector: boolean;
  readonly showCustomImageUpload: boolean;
}

const first = (...texts: ReadonlyArray<string | null | undefined>): string => texts.find(Boolean) ?? '';

/** Values of a synchronised card may still be live; a form keeps its own. */
export function formDataOf({ formData }: Pick<Card, 'formData'>): PlainObject {
  const plain = toPlainObject(formData);
  return isObject(plain) ? plain : {};
}

const EMITTER = 'CardEditStrategy';

export abstract class BaseCardStrategy {
  protected readonly log = logger(EMITTER);
  private initialFormData?: PlainObject;

  constructor(protected readonly input: CardEditInput) {}

  protected abstract getHeaderTitle(): string;

  needsRegistration(): boolean {
    return false;
  }

  getUIConfig(): CardEditLook {
    const { options, images } = this.input.master;
    const isRegistering = this.needsRegistration();
    return {
      headerTitle: this.getHeaderTitle(),
      primaryButtonLabel: translate(isRegistering ? 'buttons.register' : 'buttons.save'),
      showDeleteButton: !isRegistering && options?.noDelete !== true,
      showImageSelector: images.length > 1 && options?.cardImage !== true,
      showCustomImageUpload: options?.customImage === true,
    };
  }

  protected getDerivedTitle(fallback: string): string {
    const { brand, name } = this.input.master;
    return first(brand?.short, brand?.long, name, fallback);
  }

  getFormDefinition(): CardFormDefinition | null {
    const { master, language } = this.input;
    const needsRegistration = this.needsRegistration();
    const definition = resolveCardFormDefinition({ master, mode: 'edit', needsRegistration, language });
    return definition && !needsRegistration ? withOptionalNumber(definition) : definition;
  }

  /** As they were when the form was made: what is synchronised meanwhile counts as untouched. */
  getInitialFormData(): PlainObject {
    this.initialFormData ??= this.composeInitialFormData();
    return this.initialFormData;
  }

  private composeInitialFormData(): PlainObject {
    const { card, master, person } = this.input;
    const definition = this.getFormDefinition();
    const stored = formDataOf(card);
    const barcodeType = resolveBarcodeType(card.barcodeType, master.barcodeTypes) ?? DEFAULT_BARCODE_TYPE;
    if (this.needsRegistration()) {
      const state =
        definition && composeRegisterFormState({ definition, profileSnapshot: person, existingFormData: stored });
      // The number is what the registration gives.
      return { ...(state ? state.initialValues : stored), cardNumber: { barcodeType } };
    }
    const state = definition && composeEditFormState({ definition, existingFormData: stored });
    const { number, barcode, displayName, startTime, endTime } = card;
    return {
      ...(state ? state.initialValues : stored),
      cardNumber: { number: number || barcode, barcode, barcodeType },
      displayName,
      startTime: (startTime ?? parseValueToDate(stored.startTime))?.toISOString(),
      endTime: (endTime ?? parseValueToDate(stored.endTime))?.toISOString(),
    };
  }

  /** Null when nothing was saved for a reason that the person has been told. */
  async onSave({ values, ...face }: CardEdits): Promise<SavedCard | null> {
    const changed = getChangedValues(values, this.getInitialFormData());
    const fields = getFixedFields(changed, this.input.master.barcodeTypes);
    const formData = Object.keys(changed).length > 0 ? { formData: changed } : {};
    await this.write({ ...this.followName(values), ...fields, ...formData }, face);
    return { isRegistered: false, changes: fields };
  }

  /** Brands ask for the parts of a name: the one on the card follows them as long as it is made of them. */
  private followName(values: Readonly<PlainObject>): { displayName?: string } {
    const { card, person } = this.input;
    const nameIn = (answers: Readonly<PlainObject>, nameOrder: string) =>
      getDisplayName({
        givenName: getText(answers, 'givenName'),
        familyName: getText(answers, 'familyName'),
        nameOrder,
      });
    const orders = [person?.name?.displayAs || 'givenfamily', 'givenfamily', 'familygiven'];
    const order = orders.find((candidate) => nameIn(this.getInitialFormData(), candidate) === card.displayName);
    const displayName = order && nameIn(values, order);
    return displayName && displayName !== card.displayName ? { displayName } : {};
  }

  /** A new photo shows at once from its file; its upload follows. */
  protected async write(changes: PlainObject, face: FaceChange): Promise<void> {
    const { card, master } = this.input;
    const { photo } = face;
    const replaced = card.image?.id;
    const all = { ...changes, ...getFaceFields(master, face) };
    if (Object.keys(all).length > 0) await getPartyServices().cardService.updateCard(card.id, all);
    if (photo === null) cancelPendingCustomImageUpload(card.id);
    else if (photo) queueCustomCardImageUpload(card.id, photo, { existingImageId: replaced });
  }

  /** The wallet lets the card go where it is seen. True once that was asked for. */
  async onDelete(): Promise<boolean> {
    const { card, master } = this.input;
    if (!(await confirmDeletion(card, master))) return false;
    const { id: cardId } = card;
    const performDelete = () => getPartyServices().cardService.deleteCard(cardId);
    globalEventEmitter.emit(Events.CARD_DELETE_REQUESTED, { cardId, performDelete }, EMITTER);
    return true;
  }
}
