import type { English } from '../en/table';
import type { Translated } from '../shape';
import { account } from './account';
import { auth } from './auth';
import { buttons } from './buttons';
import { card } from './card';
import { discover } from './discover';
import { err } from './err';
import { me } from './me';
import { payment } from './payment';
import { permissions } from './permissions';
import { places } from './places';
import { regions } from './regions';
import { sharing } from './sharing';
import { spotlight } from './spotlight';
import { update } from './update';

export const table: Translated<English> = {
  account,
  auth,
  buttons,
  card,
  discover,
  err,
  me,
  payment,
  permissions,
  places,
  regions,
  sharing,
  spotlight,
  update,
};
