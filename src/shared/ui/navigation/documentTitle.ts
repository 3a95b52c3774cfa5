import type { DocumentTitleOptions } from '@react-navigation/native';

const APP = 'Orvik';

/** What a browser calls its page: as the screen is called, and never by the name of its route. */
export const DOCUMENT_TITLE: DocumentTitleOptions = {
  formatter: (options) => (typeof options?.title === 'string' ? `${options.title} · ${APP}` : APP),
};
