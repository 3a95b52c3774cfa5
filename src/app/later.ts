/**
 * All that no first screen needs, loaded as one: the signed-in mode from its start to its end, and
 * what else only a signed-in person or a process without screens asks for.
 *
 * The browser's bundle puts what two `import()`s have in common into a file that the page loads at
 * once. So this is the only module of the app that is loaded late, but for texts, libraries, the cipher
 * of sealed codes and what commands say of their verbs.
 */
export { createCardRepositoryService } from '@/cards/records/cardRepository';
export { resetRouterService } from '@/links/routerService';
export { getLocationInfo } from '@/location/locationInfo';
export { createLocationService } from '@/location/locationService';
export { handleNotifeeBackgroundEvent } from '@/notifications/backgroundEvents';
export { ProfileSetupScreen } from '@/reception/profile/ProfileSetupScreen';
export { preloadCardImages } from '@/reception/service/preloadCardImages';
export { ValuePropositionScreen } from '@/reception/valueProposition/ValuePropositionScreen';
export { prefetchWelcomeCards } from '@/reception/valueProposition/welcomeCards';
export { ModalManager } from '@/shared/ui/modals/ModalManager';
export { recordPush } from './background/pushes';
export { headlessTask } from './background/tasks';
export { Flights } from './Flights';
export { executeReceptionToPartyHandoff } from './handOff';
export { bootstrapParty } from './party/bootstrap';
export { disposePartyServices } from './party/disposal';
export { PartyScreens } from './party/PartyScreens';
export { goOn, startParty } from './party/start';
export { claimPhone } from './personalData';
export { LogoutService } from './signOut';
