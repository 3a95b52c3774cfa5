/**
 * What an area of the app brings, said in one file each. The start of the signed-in mode, its end, its
 * navigation and the machinery of actions and widgets take it from there and name no area themselves.
 *
 * Whatever an area brings stands behind a function: the bundle then runs its code when it is first needed,
 * and the start of the app runs only what it shows.
 */
import type { NavigationProp, ParamListBase, RouteProp } from '@react-navigation/native';
import type { NativeStackNavigationOptions } from '@react-navigation/native-stack';
import type { ComponentType, ReactNode } from 'react';
import type { BaseActionCommand } from '@/actions/command/baseCommand';
import type { CommandTable } from '@/actions/service/commandRegistry';
import type { ActionObject } from '@/actions/vocabulary';
import type { useTranslation } from '@/core/i18n/useTranslation';
import type { PartyServices } from '@/core/services';
import type { ScreenFacts } from '@/links/navigationRequest';
import type { ModalHandlers } from '@/shared/ui/modals/modalTypes';
import type { Theme } from '@/shared/ui/theme/theme';
import type { BaseWidget } from '@/widgets/baseWidget';
import type { CreateWidget } from '@/widgets/service/widgetFactory';
import type { WidgetContext, WidgetDefinition } from '@/widgets/types';
import type { WidgetKind } from '@/widgets/vocabulary';

/** Services that the start of the mode builds itself, before those of the areas. */
export type Foundation = Pick<
  PartyServices,
  | 'eventEmitter'
  | 'personRepository'
  | 'personService'
  | 'settingsService'
  | 'deviceCapabilityService'
  | 'remoteService'
  | 'appEventRepository'
  | 'appEventService'
  | 'locationService'
  | 'installationRepository'
  | 'registryManager'
>;

export type AreaServices = Omit<PartyServices, keyof Foundation>;

/** What services are built with besides each other. */
export interface Given {
  /** Whose token signed this start in; the person's own record may still have to be synchronised. */
  readonly personId: string | null;
  readonly commands: CommandTable;
  readonly createWidget: CreateWidget;
}

/**
 * Takes the services whole and reads one where it is used: a service is built when it is first read, and two
 * that are read in each other's parameter lists would never be.
 */
type BuildService<Name extends keyof AreaServices> = (services: PartyServices, given: Given) => AreaServices[Name];

export interface Mode {
  /** Aborted when what begins now is over. */
  readonly signal: AbortSignal;
  /** The app was installed anew and found the person's sign-in. */
  readonly isReinstall: boolean;
  /** The person has just signed in. Known from `beforeScreens` on. */
  readonly isNewSignIn?: boolean;
}

/** Ends what has begun. The end of the mode waits for it. */
type End = () => unknown;
type Begin = (services: PartyServices, mode: Mode) => End | void | Promise<End | undefined> | Promise<void>;

/**
 * Areas begin side by side. What has to wait for something else belongs into the same function, or to a later
 * moment. A beginning that fails is logged and holds up nobody.
 */
export interface Beginnings {
  /** For what must be there before any service, such as a hold of the splash. */
  readonly beforeServices?: (mode: Mode) => ReturnType<Begin>;
  /** The services stand. There may be no screen yet, and onboarding may still go on. */
  readonly ready?: Begin;
  /** The first screen waits for it. Ends with the screens, as does all that follows them. */
  readonly beforeScreens?: Begin;
  /** Two frames after `ready`; the first screen is drawn when there is one. Ends with the services. */
  readonly drawn?: Begin;
  /** The first screen has come to rest. */
  readonly settled?: Begin;
  /** The person's records are up to date. */
  readonly synced?: Begin;
}

export type WidgetClass = new (
  definition: WidgetDefinition,
  context: WidgetContext,
  services: PartyServices,
) => BaseWidget;

export type TabName = 'Wallet' | 'Discover' | 'Library' | 'Me';

/** What the options of a route are made of. */
export interface Look extends Pick<ReturnType<typeof useTranslation>, 't'> {
  readonly theme: Theme;
}

export type RouteOptions =
  | NativeStackNavigationOptions
  | ((given: {
      readonly route: RouteProp<ParamListBase>;
      readonly navigation: NavigationProp<ParamListBase>;
    }) => NativeStackNavigationOptions);

export interface Route extends ScreenFacts {
  readonly screen: () => ComponentType;
  readonly options: (look: Look) => RouteOptions;
  /** Routes with different answers are different screens; others replace one of the same name in front. */
  readonly getId?: (given: { readonly params?: object }) => string | undefined;
}

export interface Area {
  readonly services?: { readonly [Name in keyof AreaServices]?: BuildService<Name> };
  readonly begin?: Beginnings;
  readonly commands?: { readonly [Name in ActionObject]?: (object: Name) => BaseActionCommand };
  readonly widgets?: { readonly [Kind in WidgetKind]?: () => WidgetClass };
  readonly modals?: ModalHandlers;
  readonly tabs?: { readonly [Name in TabName]?: () => ComponentType };
  /** Screens above the tabs, by the names that links, pushes and actions know them by. */
  readonly routes?: Readonly<Record<string, Route>>;
  /** A component that lives beside the screens, from when the first of them is drawn. */
  readonly beside?: () => ComponentType;
  /** A component that has all screens inside, for what it hands to them. */
  readonly around?: () => ComponentType<{ readonly children: ReactNode }>;
  /** Takes from the phone what the area keeps of a person outside their records. Also runs without services. */
  readonly forget?: () => unknown;
}
