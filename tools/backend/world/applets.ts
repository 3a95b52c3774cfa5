/** Web apps on the brands' cards. */
import { WORLD_ORIGIN } from '../http/origin';
import type { WidgetPlan } from './brands/brand';
import { worldId } from './ids';

const icon = (name: string) => ({ style: 'icon', props: { name, type: 'material' } });
const site = (brand: string, page: string): string => `${WORLD_ORIGIN}/sites/${brand}/${page}`;
const teaCard = { cardMasterIds: [worldId('cardmaster', 'kettlewren')] };

export const appletHtml = (key: string, version: string): string =>
  `${WORLD_ORIGIN}/applets/${key}/${version}/index.html`;

/** Kept on the device, with files that all brands share. */
/** Of the app's own font, where the other one has none in outline. */
const ownIcon = (name: string) => ({ style: 'icon', props: { name } });

const cached = (key: string, ...shared: readonly string[]) => ({
  key,
  version: '1',
  body: {
    html: appletHtml(key, '1'),
    resources: ['base.css', 'orvik.js', ...shared].map((name) => ({
      uri: `${WORLD_ORIGIN}/shared/${name}`,
      shared: true,
    })),
  },
});

/** For a page that sells things. */
const COUNTER = ['counter.css', 'counter.js'];

const live = (key: string, uri: string) => ({ key, version: '1', body: { uri } });

export const ORDER: WidgetPlan = {
  kind: 'applet',
  key: 'order',
  label: 'Order',
  icon: ownIcon('cupsize'),
  applet: cached('morrowbean-counter'),
  param: { bag: { name: 'counter' } },
};

export const LUNCH: WidgetPlan = {
  kind: 'applet',
  key: 'lunch',
  label: 'Lunch',
  icon: ownIcon('fast-food'),
  applet: cached('umaroku-lunch', ...COUNTER),
  param: { bag: { name: 'default' } },
};

export const CRATES: WidgetPlan = {
  kind: 'applet',
  key: 'crates',
  label: 'The crates',
  icon: icon('album'),
  applet: cached('needlegroove-crates', ...COUNTER),
  param: { bag: { name: 'default' } },
};

export const LINE: WidgetPlan = {
  kind: 'applet',
  key: 'line',
  label: 'The line',
  icon: ownIcon('asian-cutlery'),
  applet: live('umaroku-line', site('umaroku', 'queue')),
};

/** One asks in a sheet, the other appears once something has been answered. */
export const visit = (brand: string): readonly WidgetPlan[] => {
  const applet = cached(`${brand}-visit`);
  // The sheet around the page has the page's own ground.
  const style = { light: { background: '#ffffff' }, dark: { background: '#141210' } };
  const param = { appletHost: 'bottomModal', style };
  return [
    { kind: 'applet', key: 'visit', label: 'How was it?', icon: icon('star'), applet, param },
    {
      kind: 'applet',
      key: 'visits',
      label: 'Last visit',
      icon: icon('reviews'),
      applet,
      param: { ...param, display: 'data' },
    },
  ];
};

export const TRIPS: WidgetPlan = {
  kind: 'applet',
  key: 'trips',
  label: 'My trips',
  icon: icon('flight_takeoff'),
  applet: live('aerolune-trips', site('aerolune', 'trips')),
  // The key to sign with comes with each card.
  param: { sso: { endpoint: site('aerolune', 'session') }, injectedJS: '' },
};

const FILL_IN = `(() => {
  const form = document.querySelector('form');
  if (!form.email) return;
  form.email.value = '{email}';
  form.phone.value = '{phone}';
  form.submit();
})()`;

export const SHELF: WidgetPlan = {
  kind: 'applet',
  key: 'shelf',
  label: 'My shelf',
  icon: icon('auto_stories'),
  applet: live('pagewright-shelf', site('pagewright', 'shelf')),
  param: {
    sso: {
      uri: site('pagewright', 'login'),
      successUri: site('pagewright', 'shelf'),
      script: { login: FILL_IN },
      options: { incognito: false },
    },
    injectedJS: '',
    home: site('pagewright', 'shelf'),
    search: {
      url: site('pagewright', ''),
      suggest: { resources: ['product', 'query'] },
      default: { url: `${site('pagewright', 'books')}?q={{query}}` },
    },
  },
};

export const RECIPES: WidgetPlan = {
  kind: 'web',
  key: 'recipes',
  label: 'Cook tonight',
  icon: icon('soup_kitchen'),
  param: { uri: site('fennmark', 'recipes'), qs: { name: '{{person.givenName}}', member: '{{card.number}}' } },
};

/** The pâtisserie sends its guests to the tea house next door, which wants to know them. */
export const TEA_TIME: readonly WidgetPlan[] = [
  {
    kind: 'action',
    key: 'teatime',
    label: 'Tea time',
    icon: icon('emoji_food_beverage'),
    param: {
      object: 'interact',
      action: 'dialog',
      data: { title: 'Kettlewren', message: 'A pot is waiting next door.', ...teaCard },
    },
  },
  {
    kind: 'action',
    key: 'teatour',
    label: 'Tea tour',
    icon: icon('tour'),
    param: {
      actions: [
        { object: 'interact', action: 'toast', data: { message: 'The tour begins next door.', ...teaCard } },
        { object: 'app', action: 'navto', data: { route: 'MainApp', params: { screen: 'Library' } } },
      ],
    },
  },
  { kind: 'checkin' },
  {
    kind: 'action',
    key: 'table',
    label: 'My table',
    icon: icon('table_restaurant'),
    param: {
      object: 'interact',
      action: 'toast',
      data: { message: 'Somebody is coming to your table.', contextRequired: true },
    },
  },
];
