/** The picture of somebody who was given something; a tap calls them where their number is known. */
import { Pressable, View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import type { SharingRecipient } from '@/data/records/person/sharing';
import { Avatar } from '@/shared/ui/controls/Avatar';
import { IMAGES } from '@/shared/ui/images/pictures';
import { FIXED_POSITION } from '@/shared/ui/theme/layout';
import { useReceiver } from './gifts';

interface RecipientAvatarProps extends Partial<Pick<SharingRecipient, 'imageUrl' | 'mobile'>> {
  readonly name: string;
  readonly onCall?: () => unknown;
}

export function RecipientAvatar({ name, imageUrl, mobile, onCall }: RecipientAvatarProps) {
  const { t } = useTranslation();
  const { imageUrl: photo } = useReceiver(imageUrl ? undefined : mobile);
  const picture = (
    <View aria-hidden>
      <Avatar size="md" source={imageUrl ?? photo} placeholder={IMAGES.AVATAR_UNKNOWN} text={name} />
    </View>
  );
  if (!onCall) return picture;
  // The initials are no part of the button, which has a name of its own.
  return (
    <View>
      {picture}
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={t('sharing.callPrompt', { name })}
        hitSlop={8}
        onPress={onCall}
        style={FIXED_POSITION}
      />
    </View>
  );
}
