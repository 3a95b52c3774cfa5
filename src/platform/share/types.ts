export interface ShareRequest {
  url?: string;
  message?: string;
  title?: string;
}

/** The system's share sheet. A dismissal is the failure "User did not share". */
export type ShareOut = (request: ShareRequest) => Promise<{ message?: string }>;

export const DISMISSED = 'User did not share';
