/** From the model name that a server row carries to the record type and the model that stores it. */
import { capitalized } from '@/core/util/text';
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
import { UserSettingsModel } from '@/data/records/person/userSettings';
import { MerchantModel } from '@/data/records/places/merchant';
import { PlaceModel } from '@/data/records/places/place';
import { PlaceListModel } from '@/data/records/places/placeList';
import { RewardModel } from '@/data/records/rewards/reward';

/** Spellings that the first letter alone does not give, and every other name that servers use. */
const SCHEMA_NAMES: Readonly<Record<string, string>> = Object.fromEntries(
  [
    'Person',
    'Settings',
    'UserSettings',
    'Installation',
    'Permission',
    'Card',
    'CardMaster',
    'Offer',
    'Reward',
    'Merchant',
    'Message',
    'Place',
    'PlaceList',
    'Action',
    'WidgetData',
    'AppEvent',
    'Watchdog',
    'Sharing',
  ].map((name) => [name.toLowerCase(), name]),
);

/** Types without an entry are stored by their callers as they come. */
const MODEL_CLASSES: Readonly<Record<string, typeof BaseModel>> = {
  Action: ActionModel,
  AppEvent: AppEventModel,
  Card: CardModel,
  CardMaster: CardMasterModel,
  Merchant: MerchantModel,
  Message: MessageModel,
  Offer: OfferModel,
  Person: PersonModel,
  Place: PlaceModel,
  PlaceList: PlaceListModel,
  Reward: RewardModel,
  Settings: SettingsModel,
  UserSettings: UserSettingsModel,
  WidgetData: WidgetDataModel,
};

const entry = <T>(table: Readonly<Record<string, T>>, name: string): T | undefined =>
  Object.hasOwn(table, name) ? table[name] : undefined;

export const capitalizeModelName = (name: string): string =>
  entry(SCHEMA_NAMES, name.toLowerCase()) ?? capitalized(name);

export const getModelClass = (schemaName: string): typeof BaseModel | null => entry(MODEL_CLASSES, schemaName) ?? null;
