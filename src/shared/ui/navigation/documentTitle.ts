import type { DocumentTitleOptions } from '@react-navigation/native';

/** What a browser calls its page before anybody is signed in: never by the name of a route. */
export const DOCUMENT_TITLE: DocumentTitleOptions = { formatter: () => 'Orvik' };
