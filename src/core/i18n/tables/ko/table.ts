import type { English } from '../en/table';
import type { Translated } from '../shape';
import { account } from './account';
import { actions } from './actions';
import { auth } from './auth';
import { buttons } from './buttons';
import { card } from './card';
import { cardLibrary } from './cardLibrary';
import { common } from './common';
import { discover } from './discover';
import { err } from './err';
import { me } from './me';
import { payment } from './payment';
import { permissions } from './permissions';
import { places } from './places';
import { reception } from './reception';
import { regions } from './regions';
import { search } from './search';
import { sharing } from './sharing';
import { spotlight } from './spotlight';
import { update } from './update';
import { validation } from './validation';

export const table: Translated<English> = {
  account,
  actions,
  auth,
  buttons,
  card,
  cardLibrary,
  common,
  discover,
  err,
  me,
  payment,
  permissions,
  places,
  reception,
  regions,
  search,
  sharing,
  spotlight,
  update,
  validation,
};
