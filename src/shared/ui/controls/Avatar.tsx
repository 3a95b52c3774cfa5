import { memo } from 'react';
import { DisplayAvatar, type DisplayAvatarProps } from './DisplayAvatar';
import { EditableAvatar, type EditableAvatarProps } from './EditableAvatar';

type AvatarProps =
  (DisplayAvatarProps & { readonly editable?: false }) | (EditableAvatarProps & { readonly editable: boolean });

/** The picture of a person or brand, which its owner may change where it is editable. */
export const Avatar = memo(function Avatar(props: AvatarProps) {
  return props.editable ? <EditableAvatar {...props} /> : <DisplayAvatar {...props} />;
});
Avatar.displayName = 'Avatar';
