import { ActionModel } from '@/data/records/action';
import { AppEventModel } from '@/data/records/appEvent';
import type { BaseModel } from '@/data/records/base/baseModel';
import { CardModel } from '@/data/records/card';
import { CardMasterModel } from '@/data/records/cardMaster';
import { MerchantModel } from '@/data/records/merchant';
import { MessageModel } from '@/data/records/message';
import { OfferModel } from '@/data/records/offer';
import { PersonModel } from '@/data/records/person';
import { PlaceModel } from '@/data/records/place';
import { RewardModel } from '@/data/records/reward';
import { SettingsModel } from '@/data/records/settings';
import { SharingModel } from '@/data/records/sharing';
import { UserSettingsModel } from '@/data/records/userSettings';
import { WidgetDataModel } from '@/data/records/widgetData';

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
