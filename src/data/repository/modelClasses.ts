import { ActionModel } from '@/data/records/action';
import type { BaseModel } from '@/data/records/base/baseModel';
import { CardModel } from '@/data/records/cards/card';
import { CardMasterModel } from '@/data/records/cards/cardMaster';
import { WidgetDataModel } from '@/data/records/cards/widgetData';
import { AppEventModel } from '@/data/records/device/appEvent';
import { SettingsModel } from '@/data/records/device/settings';
import { MessageModel } from '@/data/records/message';
import { OfferModel } from '@/data/records/offers/offer';
import { PersonModel } from '@/data/records/person/person';
import { SharingModel } from '@/data/records/person/sharing';
import { UserSettingsModel } from '@/data/records/person/userSettings';
import { MerchantModel } from '@/data/records/places/merchant';
import { PlaceModel } from '@/data/records/places/place';
import { RewardModel } from '@/data/records/rewards/reward';

/**
 * Models whose JSON fields and related records the repositories look after. Not the table by
 * which rows from the server are stored: that one has place lists, which are stored here as
 * they are, and no sharings.
 */
const MODEL_CLASSES: Readonly<Record<string, typeof BaseModel>> = {
  Card: CardModel,
  Person: PersonModel,
  CardMaster: CardMasterModel,
  Offer: OfferModel,
  Place: PlaceModel,
  WidgetData: WidgetDataModel,
  Message: MessageModel,
  Merchant: MerchantModel,
  Reward: RewardModel,
  UserSettings: UserSettingsModel,
  Settings: SettingsModel,
  Action: ActionModel,
  AppEvent: AppEventModel,
  Sharing: SharingModel,
};

export function modelOf(schemaName: string): typeof BaseModel | null {
  return MODEL_CLASSES[schemaName] ?? null;
}
