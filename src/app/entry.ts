/**
 * What the process is told before it draws anything: the system may have woken it without
 * screens, for a push, a press on a notification or a round of background work.
 */
import { enableScreens } from 'react-native-screens';
import { catchLinks } from '@/links/inbox';
import { backgroundFetch } from '@/platform/backgroundFetch';
import { localNotifications } from '@/platform/notifications';
import { push } from '@/platform/push';
import { clickAtTouchEnd } from '@/platform/quickTap';
import { chooseBySpace } from '@/platform/spaceKey';
import { hiddenScreens, playAnimationsOnce } from '@/platform/stackTransitions';
import { installServerClock } from '@/remote/api/clock';
import { connectFloors } from './connections';

installServerClock();
connectFloors();
catchLinks();
chooseBySpace();
clickAtTouchEnd();
playAnimationsOnce();
enableScreens(hiddenScreens.detachTabs);
push.onBackgroundMessage(async (message) => (await import('./later')).recordPush(message));
localNotifications.onBackgroundEvent(async (event) => (await import('./later')).handleNotifeeBackgroundEvent(event));
backgroundFetch.registerHeadlessTask(async (task) => (await import('./later')).headlessTask(task));
