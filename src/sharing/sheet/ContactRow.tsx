import { memo } from 'react';
import { View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { formatMobileNumberAdvanced } from '@/core/phone/mobileNumber';
import { Avatar } from '@/shared/ui/controls/Avatar';
import { ListItem } from '@/shared/ui/controls/ListItem';
import { SelectMark } from '@/shared/ui/controls/SelectMark';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { Contact } from '../contacts/contacts';

interface ContactRowProps {
  readonly contact: Contact;
  readonly country: string;
  /** Absent where a tap leads on and marks nobody. */
  readonly isChosen?: boolean;
  /** Nobody else can be chosen; the tap says so. */
  readonly isFaded?: boolean;
  readonly onPress: (contact: Contact) => unknown;
}

export const ContactRow = memo(function ContactRow({
  contact,
  country,
  isChosen,
  isFaded = false,
  onPress,
}: ContactRowProps) {
  const { t } = useTranslation();
  const { spacing } = useTheme();
  const { name, numbers, imageUrl, isTyped, sharedNumbers } = contact;
  const [first, second] = numbers;
  const isChoice = isChosen !== undefined;
  const number = first && !isTyped ? formatMobileNumberAdvanced(first.number, 'AUTO', country) : undefined;
  const shownNumber = second ? t('sharing.moreNumbers', { number, count: numbers.length - 1 }) : number;
  return (
    <ListItem
      item={contact}
      onPress={() => onPress(contact)}
      title={name}
      subtitle={[sharedNumbers && t('sharing.sharedAlready'), shownNumber].filter(Boolean).join(' · ') || undefined}
      left={
        <View aria-hidden>
          <Avatar size="sm" source={imageUrl} text={name} />
        </View>
      }
      right={isChoice ? <SelectMark type="circleCheck" isSelected={isChosen} /> : undefined}
      chevronIcon={isChoice ? null : undefined}
      throttleMode={isChoice ? 'component' : 'global'}
      touchableProps={isChoice ? { accessibilityRole: 'checkbox', 'aria-checked': isChosen } : undefined}
      style={[{ paddingHorizontal: spacing.xl }, isFaded && { opacity: 0.4 }]}
    />
  );
});
ContactRow.displayName = 'ContactRow';
