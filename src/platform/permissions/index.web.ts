/**
 * Permissions in a browser: its own prompts for what it guards itself, and for the rest a
 * phone whose owner says yes. A test or the console decides instead through the controls.
 */
import { hasBrowserCamera } from '../camera/browserCamera';
import { inBrowser } from '../host';
import { onReset } from '../standIns/resets';
import type { NotificationPermission, Permissions, SystemPermission, SystemPermissionStatus } from './types';

type Name = SystemPermission | 'notifications';

interface BrowserWay {
  name: string;
  /** Makes the browser ask. Fails when the person refuses. */
  ask(): Promise<unknown>;
  /** Nobody guards what isn't there: who wants to use it says so, and browsers would call it refused. */
  isThere?(): Promise<boolean>;
}

async function openCamera(): Promise<void> {
  const stream = await navigator.mediaDevices.getUserMedia({ video: true });
  for (const track of stream.getTracks()) track.stop();
}

const location: BrowserWay = {
  name: 'geolocation',
  ask: () => new Promise((resolve, reject) => navigator.geolocation.getCurrentPosition(resolve, reject)),
};

const BROWSER_WAYS: Partial<Record<Name, BrowserWay>> = inBrowser
  ? {
      camera: { name: 'camera', ask: openCamera, isThere: hasBrowserCamera },
      locationWhenInUse: location,
      locationCoarse: location,
      notifications: { name: 'notifications', ask: () => Notification.requestPermission() },
    }
  : {};

const BROWSER_STATES: Record<PermissionState, SystemPermissionStatus> = {
  granted: 'granted',
  prompt: 'denied',
  denied: 'blocked',
};

const decided = new Map<Name, SystemPermissionStatus>();
const answers = new Map<Name, SystemPermissionStatus>();

async function check(name: Name): Promise<SystemPermissionStatus> {
  const known = decided.get(name);
  if (known) return known;
  const way = BROWSER_WAYS[name];
  if (!way) return 'denied';
  if (way.isThere && !answers.has(name) && !(await way.isThere())) return 'granted';
  const { state } = await navigator.permissions.query({ name: way.name as PermissionName });
  return BROWSER_STATES[state];
}

async function request(name: Name): Promise<SystemPermissionStatus> {
  const status = await check(name);
  if (status !== 'denied') return status;
  const answer = answers.get(name);
  const way = BROWSER_WAYS[name];
  if (!answer && way) {
    await way.ask().catch(() => undefined);
    return check(name);
  }
  decided.set(name, answer ?? 'granted');
  return answer ?? 'granted';
}

function toNotificationPermission(status: SystemPermissionStatus): NotificationPermission {
  const isOn = status === 'granted';
  return { status, settings: { alert: isOn, badge: isOn, sound: isOn } };
}

export const permissions: Permissions = {
  check,
  request,
  checkNotifications: async () => toNotificationPermission(await check('notifications')),
  requestNotifications: async () => toNotificationPermission(await request('notifications')),
};

export const permissionControls = {
  /** What the person will answer when asked; "denied" may be asked again, "blocked" may not. */
  answerPermission(name: Name, status: SystemPermissionStatus): void {
    answers.set(name, status);
  },
  /** What the system settings say now, without any prompt. */
  setPermission(name: Name, status: SystemPermissionStatus): void {
    decided.set(name, status);
  },
};

onReset(() => {
  decided.clear();
  answers.clear();
});
