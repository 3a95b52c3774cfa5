/** Notifications that the app shows by itself: those to come, which can be tried out at once, and those on the screen. */
import { useState } from 'react';
import { View } from 'react-native';
import { messageOf } from '@/core/errors/caught';
import { localNotifications } from '@/platform/notifications';
import type { LocalNotification } from '@/platform/notifications/types';
import { OrvikSegmentedControl } from '@/shared/ui/controls/OrvikSegmentedControl';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { attempt, confirm } from '../parts/acts';
import { ActionRow, DebugPage, DebugSection, Note } from '../parts/frame';
import { JSONViewer } from '../parts/JSONViewer';
import { useLoaded } from '../parts/useLoaded';

const DELAYS = [10, 30, 60, 300];
const formatDelay = (seconds: number): string => (seconds < 60 ? `${seconds}s` : `${seconds / 60}m`);

async function readNotifications() {
  const [scheduled, shown] = await Promise.all([localNotifications.scheduled(), localNotifications.shown()]);
  return { scheduled, shown };
}

export function NotificationsTab() {
  const { spacing } = useTheme();
  const [delay, setDelay] = useState(10);
  const [{ scheduled, shown } = { scheduled: [], shown: [] }, refresh] = useLoaded(readNotifications);

  const change = (work: () => Promise<unknown>, say: (cause: unknown) => string) =>
    attempt(() => work().then(refresh), 'Error', say);
  const cancel = ({ id }: LocalNotification) =>
    change(
      () => localNotifications.cancel(id),
      () => 'Failed to cancel notification',
    );
  const cancelAll = async () => {
    if (!(await confirm('Cancel All', 'Cancel all scheduled notifications?', 'Cancel All'))) return;
    await change(localNotifications.cancelAll, () => 'Failed to cancel notifications');
  };
  // In the place of the one with the same id. The next look at the reminders moves a reminder back.
  const move = (notification: LocalNotification) => {
    const fireAt = new Date(Date.now() + delay * 1000);
    return change(
      () => localNotifications.show({ ...notification, fireAt }),
      (cause) => `Reschedule failed: ${messageOf(cause)}`,
    );
  };

  return (
    <DebugPage>
      <DebugSection defaultExpanded title="Reschedule delay">
        <OrvikSegmentedControl
          options={DELAYS.map((id) => ({ id, label: formatDelay(id) }))}
          value={delay}
          onChange={setDelay}
        />
        <ActionRow
          actions={[
            { label: 'Refresh', run: refresh },
            { label: 'Cancel All', run: cancelAll },
          ]}
        />
      </DebugSection>
      <DebugSection defaultExpanded title="Scheduled" badge={scheduled.length}>
        {scheduled.length === 0 ? <Note text="No scheduled notifications" /> : null}
        {scheduled.map((notification) => (
          <View key={notification.id} style={{ gap: spacing.xs }}>
            <JSONViewer data={notification} title={titleOf(notification)} />
            <Note text={notification.fireAt?.toLocaleString() ?? 'No time'} />
            <ActionRow
              actions={[
                { label: `→ ${formatDelay(delay)}`, run: () => move(notification) },
                { label: 'Cancel', run: () => cancel(notification) },
              ]}
            />
          </View>
        ))}
      </DebugSection>
      <DebugSection defaultExpanded title="Displayed" badge={shown.length}>
        {shown.length === 0 ? <Note text="No displayed notifications" /> : null}
        {shown.map((notification) => (
          <JSONViewer key={notification.id} data={notification} title={titleOf(notification)} />
        ))}
      </DebugSection>
    </DebugPage>
  );
}

/** Ids are long, and say the kind first. */
const titleOf = ({ id, title }: LocalNotification): string => `${title || 'No title'} · ${id}`;
