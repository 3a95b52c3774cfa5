import { shareAsync } from 'expo-sharing';
import { Share } from 'react-native';
import { DISMISSED, type ShareOut } from './types';

export const shareOut: ShareOut = async ({ url, message, title }) => {
  // The plain share sheet of Android takes texts only.
  if (url?.startsWith('file://')) {
    // In a file's name these two would end its path.
    await shareAsync(url.replace(/[#?]/g, encodeURIComponent), { dialogTitle: title });
    return {};
  }
  const text = [message, url].filter(Boolean).join('\n');
  const result = await Share.share({ title, message: text });
  if (result.action === Share.dismissedAction) throw new Error(DISMISSED);
  return { message: result.activityType ?? undefined };
};
