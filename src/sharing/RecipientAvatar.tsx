/** The picture of somebody who was given something; a tap calls them where their number is known. */
import { Pressable, View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import type { SharingRecipient } from '@/data/records/person/sharing';
import { Avatar } from '@/shared/ui/controls/Avatar';
import { IMAGES } from '@/shared/ui/images/pictures';
import { useContactPhoto } from './gifts';

interface RecipientAvatarProps extends Partial<Pick<SharingRecipient, 'imageUrl' | 'mobile'>> {
  readonly name: string;
  readonly onCall?: () => unknown;
}

export function RecipientAvatar({ name, imageUrl, mobile, onCall }: RecipientAvatarProps) {
  const { t } = useTranslation();
  const photo = useContactPhoto(imageUrl ? undefined : mobile);
  const picture = (
    <View aria-hidden>
      <Avatar size="md" source={imageUrl ?? photo} placeholder={IMAGES.AVATAR_UNKNOWN} text={name} />
    </View>
  );
  if (!onCall) return picture;
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={t('sharing.callPrompt', { name })}
      hitSlop={8}
      onPress={onCall}
    >
      {picture}
    </Pressable>
  );
}
