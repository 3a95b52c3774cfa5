import type { ReactNode } from 'react';
import { PictureEditorContext } from '@/shared/ui/images/imageEditor';
import { PictureEditor } from './imageEditor';

/** Avatars inside can be changed. */
export const PictureEditing = ({ children }: { readonly children: ReactNode }) => (
  <PictureEditorContext value={PictureEditor}>{children}</PictureEditorContext>
);
