import type { English } from '../en/table';
import type { Translated } from '../shape';
import { account } from './account';
import { actions } from './actions';
import { address } from './address';
import { auth } from './auth';
import { bag } from './bag';
import { browser } from './browser';
import { buttons } from './buttons';
import { card } from './card';
import { cardEdit } from './cardEdit';
import { cardLibrary } from './cardLibrary';
import { common } from './common';
import { configurator } from './configurator';
import { dialCode } from './dialCode';
import { discover } from './discover';
import { duration } from './duration';
import { engagement } from './engagement';
import { err } from './err';
import { form } from './form';
import { fulfill } from './fulfill';
import { fulfillmentType } from './fulfillmentType';
import { imageEditor } from './imageEditor';
import { invoice } from './invoice';
import { legal } from './legal';
import { machine } from './machine';
import { me } from './me';
import { message } from './message';
import { offer } from './offer';
import { passkey } from './passkey';
import { payment } from './payment';
import { permissions } from './permissions';
import { photo } from './photo';
import { place } from './place';
import { placeCategories } from './placeCategories';
import { places } from './places';
import { preference } from './preference';
import { reception } from './reception';
import { regions } from './regions';
import { reminders } from './reminders';
import { rewards } from './rewards';
import { scan } from './scan';
import { search } from './search';
import { sharing } from './sharing';
import { spot } from './spot';
import { spotlight } from './spotlight';
import { status } from './status';
import { ticket } from './ticket';
import { transfer } from './transfer';
import { update } from './update';
import { validation } from './validation';
import { widgets } from './widgets';

export const table: Translated<English> = {
  scan,
  photo,
  placeCategories,
  transfer,
  engagement,
  account,
  actions,
  address,
  auth,
  bag,
  browser,
  buttons,
  card,
  cardEdit,
  cardLibrary,
  common,
  configurator,
  dialCode,
  discover,
  duration,
  err,
  form,
  fulfill,
  invoice,
  legal,
  me,
  payment,
  permissions,
  place,
  places,
  preference,
  reception,
  regions,
  search,
  sharing,
  spot,
  spotlight,
  update,
  validation,
  widgets,
  offer,
  ticket,
  rewards,
  status,
  machine,
  passkey,
  reminders,
  fulfillmentType,
  message,
  imageEditor,
};
