/** Who is to get it so far; a tap takes somebody out again. */
import { useRef } from 'react';
import { Pressable, ScrollView, StyleSheet, View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { Avatar } from '@/shared/ui/controls/Avatar';
import { OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { FIXED_POSITION } from '@/shared/ui/theme/layout';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { Contact } from '../contacts/contacts';

interface ChosenContactsProps {
  readonly contacts: readonly Contact[];
  readonly onRemove: (contact: Contact) => void;
}

export function ChosenContacts({ contacts, onRemove }: ChosenContactsProps) {
  const { t } = useTranslation();
  const { colors, spacing, size } = useTheme();
  const strip = useRef<ScrollView>(null);
  if (contacts.length === 0) return null;
  return (
    <ScrollView
      ref={strip}
      horizontal
      showsHorizontalScrollIndicator={false}
      keyboardShouldPersistTaps="handled"
      onContentSizeChange={() => strip.current?.scrollToEnd()}
      style={styles.strip}
      contentContainerStyle={{ paddingHorizontal: spacing.xl, paddingVertical: spacing.sm, gap: spacing.md }}
    >
      {contacts.map((contact) => (
        <View key={contact.id} style={[styles.one, { width: size.m64, gap: spacing.xxs }]}>
          <View aria-hidden>
            <Avatar size="md" source={contact.imageUrl} text={contact.name} />
          </View>
          <OrvikIcon
            name="cancel"
            type="material"
            size="title2"
            color="secondary"
            style={[styles.cross, { backgroundColor: colors.background.primary, borderRadius: size.m24 }]}
          />
          <OrvikText size="tip2" numberOfLines={1} ellipsizeMode="middle">
            {contact.name}
          </OrvikText>
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={t('sharing.remove', { name: contact.name })}
            onPress={() => onRemove(contact)}
            style={FIXED_POSITION}
          />
        </View>
      ))}
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  strip: { flexGrow: 0 },
  one: { alignItems: 'center' },
  cross: { position: 'absolute', top: 0, right: 0 },
});
