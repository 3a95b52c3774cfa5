import type { SystemPermissionStatus } from './types';

export interface Way {
  check(): Promise<SystemPermissionStatus>;
  request(): Promise<SystemPermissionStatus>;
}

/**
 * Android also says that it won't ask again when a permission that was given for one time is over. Only what it
 * answers to a request is sure.
 */
export function blockedByRequest({ check, request }: Way): Way {
  let isBlocked = false;
  return {
    async check() {
      const status = await check();
      return status === 'blocked' && !isBlocked ? 'denied' : status;
    },
    async request() {
      const status = await request();
      isBlocked = status === 'blocked';
      return status;
    },
  };
}
