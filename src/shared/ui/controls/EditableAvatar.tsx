/** An avatar that the person can change: a tap leads to the camera, the gallery and the crop editor. */
import { useContext, useEffect, useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { useTranslation } from '@/core/i18n/useTranslation';
import { type EditedPicture, type PictureEditor, PictureEditorContext } from '@/shared/ui/images/imageEditor';
import { OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { COLOR_OVERLAY_HINT } from '@/shared/ui/theme/colors';
import { FIXED_BOTTOM_POSITION, FIXED_POSITION } from '@/shared/ui/theme/layout';
import { DURATION_FAST } from '@/shared/ui/theme/motion';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { getAvatarSize } from './avatarMeasures';
import { addressOf, DisplayAvatar, type DisplayAvatarProps } from './DisplayAvatar';

export interface EditableAvatarProps extends Omit<DisplayAvatarProps, 'source'> {
  readonly source?: string | EditedPicture | null;
  /** Told null when the person removed the picture. */
  readonly onImageChange?: (picture: EditedPicture | null) => void;
  readonly onError?: (error: Error) => void;
  readonly disabled?: boolean;
}

const CROP_FRAME = { aspectRatio: '1:1', shape: 'circle' } as const;
const CONSTRAINTS = { enableRotation: false };

export function EditableAvatar({ source, onImageChange, onError, ...look }: EditableAvatarProps) {
  const Editor = useContext(PictureEditorContext);
  /** The person's last choice; undefined while the avatar follows its source. */
  const [chosen, choose] = useState<EditedPicture | null>();
  // The removal has been stored.
  if (chosen === null && !addressOf(source)) choose(undefined);
  const shown = chosen === undefined ? source : chosen;

  if (!Editor) return <DisplayAvatar {...look} source={shown} />;
  const handleChange = (picture: EditedPicture | null) => {
    choose(picture);
    onImageChange?.(picture);
  };
  return (
    <Editor
      cropFrame={CROP_FRAME}
      constraints={CONSTRAINTS}
      currentImageResult={typeof shown === 'object' ? shown : null}
      directImageUri={typeof shown === 'string' ? shown : undefined}
      onImageChange={handleChange}
      onError={onError}
    >
      {(editor) => <PressableAvatar {...look} source={shown} editor={editor} />}
    </Editor>
  );
}

interface PressableAvatarProps extends DisplayAvatarProps {
  readonly editor: PictureEditor;
  readonly disabled?: boolean;
}

function PressableAvatar({ editor, disabled = false, style, children, testID, ...look }: PressableAvatarProps) {
  const { t } = useTranslation();
  return (
    <View style={[styles.pressable, style]}>
      <DisplayAvatar {...look} style={disabled && styles.disabled}>
        {disabled ? null : <EditStrip size={look.size} hasPicture={Boolean(addressOf(look.source))} />}
        {children}
      </DisplayAvatar>
      {/* Over the initials, which are no part of its name. */}
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={t('me.editAvatar')}
        aria-busy={editor.loading}
        disabled={disabled || editor.loading}
        onPress={editor.showSourceSelection}
        testID={testID}
        style={styles.area}
      />
    </View>
  );
}

interface EditStripProps extends Pick<DisplayAvatarProps, 'size'> {
  readonly hasPicture: boolean;
}

/** Rises into its place at the lower edge and says that the avatar can be changed. */
function EditStrip({ size = 'md', hasPicture }: EditStripProps) {
  const { t } = useTranslation();
  const { size: sizes } = useTheme();
  const points = Math.max(11, Math.round(getAvatarSize(sizes, size) * 0.14));
  const presence = useSharedValue(0);
  useEffect(() => {
    presence.value = withTiming(1, { duration: DURATION_FAST });
  }, [presence]);
  const rise = useAnimatedStyle(() => ({
    opacity: presence.value,
    transform: [{ translateY: (1 - presence.value) * points * 2 }],
  }));
  return (
    <Animated.View aria-hidden style={[styles.strip, rise]}>
      {hasPicture ? (
        <OrvikText size={points} color="#FFFFFF" allowFontScaling={false}>
          {t('buttons.edit').toLowerCase()}
        </OrvikText>
      ) : (
        <OrvikIcon name="camera-outline" size={points} color="#FFFFFF" allowFontScaling={false} />
      )}
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  pressable: { alignSelf: 'flex-start' },
  area: { ...FIXED_POSITION, borderRadius: 999 },
  disabled: { opacity: 0.6 },
  strip: {
    ...FIXED_BOTTOM_POSITION,
    alignItems: 'center',
    paddingTop: 4,
    paddingBottom: 6,
    backgroundColor: COLOR_OVERLAY_HINT,
  },
});
