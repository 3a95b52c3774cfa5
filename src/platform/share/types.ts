export interface ShareRequest {
  url?: string;
  message?: string;
  title?: string;
}

/**
 * The system's share sheet. A dismissal is the failure "User did not share", which Android never tells: an answer is
 * no proof that anything was shared, and nothing that people earn may hang on it.
 */
export type ShareOut = (request: ShareRequest) => Promise<{ message?: string }>;

export const DISMISSED = 'User did not share';
