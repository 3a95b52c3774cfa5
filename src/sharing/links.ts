/** Links that people send to each other. */
import { BASE_SETTINGS } from '@/core/settings/baseSettings';

const INVITATION_LENGTH = 6;
const MESSAGE_ID_LENGTH = 8;

/** To the app for whoever hasn't it, and in it to the brand's card. */
export const buildInstallLink = (cardMasterId: string): string =>
  `${BASE_SETTINGS.App.installLink.baseUrl}/${cardMasterId.slice(-INVITATION_LENGTH)}`;

/** To what a brand has written, for whoever has the app and for whoever hasn't. */
export const buildMessageShareLink = (templateId: string): string =>
  `${BASE_SETTINGS.App.installLink.baseUrl}/message/${templateId.slice(-MESSAGE_ID_LENGTH)}`;
