/**
 * All areas, in the order in which they begin and their services end, and what they bring together. What is
 * missing here, or was never brought by an area, is refused by the compiler.
 */
import type { ActionObject } from '@/actions/vocabulary';
import type { ModalHandlers } from '@/shared/ui/modals/modalTypes';
import type { WidgetKind } from '@/widgets/vocabulary';
import { account } from './account';
import { actions } from './actions';
import { applets } from './applets';
import type { Area, AreaServices, Route, TabName } from './area';
import { cards } from './cards';
import { commerce } from './commerce';
import { debug } from './debug';
import { engagement } from './engagement';
import { forms } from './forms';
import { links } from './links';
import { location } from './location';
import { media } from './media';
import { messages } from './messages';
import { notifications } from './notifications';
import { offers } from './offers';
import { payments } from './payments';
import { places } from './places';
import { remote } from './remote';
import { rewards } from './rewards';
import { scanning } from './scanning';
import { settings } from './settings';
import { sharing } from './sharing';
import { widgets } from './widgets';

const AREAS = {
  // A link may hold the splash, and a notification holds it for the place that a link names.
  links,
  notifications,
  // Widgets let go of their check-ins when they end, which must not be written back after a sign-out.
  location,
  places,
  settings,
  remote,
  cards,
  offers,
  rewards,
  messages,
  commerce,
  payments,
  scanning,
  media,
  sharing,
  engagement,
  account,
  applets,
  forms,
  actions,
  widgets,
  debug,
};

type Areas = (typeof AREAS)[keyof typeof AREAS];
type Brought<Part extends keyof Area> = Areas extends infer One
  ? One extends Record<Part, infer It>
    ? It
    : never
  : never;
type Together<Parts> = (Parts extends unknown ? (parts: Parts) => void : never) extends (all: infer All) => void
  ? All
  : never;

export const areas: ReadonlyArray<readonly [name: string, area: Area]> = Object.entries(AREAS);

const gather = <Part extends keyof Area>(part: Part): Together<Brought<Part>> =>
  Object.assign({}, ...areas.map(([, area]) => area[part]));

type Complete<Part extends keyof Area, Name extends keyof NonNullable<Area[Part]>> = Required<
  Pick<NonNullable<Area[Part]>, Name>
>;

export const areaServices: Complete<'services', keyof AreaServices> = gather('services');
export const commands: Complete<'commands', ActionObject> = gather('commands');
export const widgetClasses: Complete<'widgets', WidgetKind> = gather('widgets');
export const tabs: Complete<'tabs', TabName> = gather('tabs');
export const modals: Complete<'modals', Exclude<keyof ModalHandlers, 'permission' | 'input' | 'custom'>> = gather(
  'modals',
);
type Routes = Together<Brought<'routes'>>;
/** The screens above the tabs, but for the one that released apps don't have. */
export type RouteName = keyof { [Name in keyof Routes as string extends Name ? never : Name]: Route };
export const routes: Readonly<Record<string, Route>> & Readonly<Record<RouteName, Route>> = gather('routes');
