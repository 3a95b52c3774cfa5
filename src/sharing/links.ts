/** Links that people send to each other. */
import { BASE_SETTINGS } from '@/core/settings/baseSettings';

const MESSAGE_ID_LENGTH = 8;

/** To what a brand has written, for whoever has the app and for whoever hasn't. */
export const buildMessageShareLink = (templateId: string): string =>
  `${BASE_SETTINGS.App.installLink.baseUrl}/message/${templateId.slice(-MESSAGE_ID_LENGTH)}`;
