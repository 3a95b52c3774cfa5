/** A sheet about one file or folder, with what can be done with it. */
import { Pressable, StyleSheet, View } from 'react-native';
import { messageOf } from '@/core/errors/caught';
import { files } from '@/platform/files';
import { shareOut } from '@/platform/share';
import { DISMISSED } from '@/platform/share/types';
import { shareFile } from '@/remote/transfer/fileOperations';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { ModalManager } from '@/shared/ui/modals/ModalManager';
import type { GivenToContent } from '@/shared/ui/modals/types';
import { OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { attempt, confirm, copyText } from '../parts/acts';
import { formatBytes } from '../parts/formatBytes';
import { MONOSPACE, Note } from '../parts/frame';
import type { FileEntry } from './walk';

interface DeletableEntry extends FileEntry {
  readonly canDelete: boolean;
}

const ICONS: Readonly<Record<string, string>> = {
  jpg: 'image',
  jpeg: 'image',
  png: 'image',
  gif: 'image',
  webp: 'image',
  mp4: 'movie',
  mov: 'movie',
  avi: 'movie',
  mp3: 'music_note',
  wav: 'music_note',
  pdf: 'picture_as_pdf',
  json: 'code',
  realm: 'storage',
  html: 'language',
  htm: 'language',
};

export function getFileIcon({ isFolder, name }: Pick<FileEntry, 'isFolder' | 'name'>) {
  const extension = name.slice(name.lastIndexOf('.') + 1).toLowerCase();
  return { name: isFolder ? 'folder' : (ICONS[extension] ?? 'description'), type: 'material' } as const;
}

/** Of a folder only where it is can be handed over. */
async function shareFolder({ path, name }: FileEntry): Promise<void> {
  try {
    await shareOut({ message: `Directory: ${name}\nPath: ${path}`, title: `Share Directory: ${name}` });
  } catch (cause) {
    if (messageOf(cause) !== DISMISSED) throw cause;
  }
}

const shareEntry = (file: FileEntry): Promise<void> =>
  attempt(
    () => (file.isFolder ? shareFolder(file) : shareFile({ url: files.toUri(file.path), fileName: file.name })),
    'Error',
    () => 'Failed to share file',
  );

interface FileDetailOptions {
  /** Deletes it, and tells how that went. */
  readonly onDelete?: (file: DeletableEntry) => unknown;
  /** Told once, whatever closed the sheet. */
  readonly onDismiss?: () => void;
}

interface FileDetailContentProps extends Pick<FileDetailOptions, 'onDelete'>, Pick<GivenToContent, 'onClose'> {
  readonly file: DeletableEntry;
}

export function FileDetailContent({ file, onDelete, onClose }: FileDetailContentProps) {
  const { colors, spacing, size, borderRadius } = useTheme();
  const { name, path, modifiedAt, canDelete } = file;
  const remove = async () => {
    if (!(await confirm('Delete File', `Are you sure you want to delete "${name}"?`, 'Delete'))) return;
    onClose();
    await onDelete?.(file);
  };
  return (
    <View style={{ padding: spacing.lg, paddingTop: 0, gap: spacing.md }}>
      <OrvikText accessibilityRole="header" weight="600" style={styles.centred}>
        File Details
      </OrvikText>
      <View style={[styles.preview, { gap: spacing.xs }]}>
        <OrvikIcon {...getFileIcon(file)} size={size.m48} color="brand" accessible={false} aria-hidden />
        <OrvikText size="title1" weight="600" style={styles.centred}>
          {name}
        </OrvikText>
        <Note text={formatBytes(file.size)} />
        {modifiedAt ? <Note text={`Modified: ${modifiedAt.toLocaleString()}`} /> : null}
      </View>
      <Pressable
        accessibilityRole="button"
        accessibilityHint="Copy path"
        onPress={() => void copyText(path, 'File path copied to clipboard')}
        style={[
          styles.path,
          { gap: spacing.md, padding: spacing.md, minHeight: size.minHeight },
          { borderRadius: borderRadius.md, backgroundColor: colors.background.secondary },
        ]}
      >
        <Note text={path} fontFamily={MONOSPACE} style={styles.text} />
        <OrvikIcon name="content_copy" type="material" size={size.m20} color="secondary" />
      </Pressable>
      <View style={{ flexDirection: 'row', gap: spacing.md }}>
        <OrvikButton
          icon={{ name: 'share', type: 'material' }}
          color="info"
          title="Share"
          onPress={() => shareEntry(file)}
          style={styles.grow}
        />
        {canDelete ? (
          <OrvikButton
            icon={{ name: 'delete', type: 'material' }}
            color="error"
            title="Delete"
            onPress={remove}
            style={styles.grow}
          />
        ) : null}
      </View>
    </View>
  );
}

export function presentFileDetail(file: DeletableEntry, { onDelete, onDismiss }: FileDetailOptions = {}): void {
  void ModalManager.showBottomSheet({
    component: FileDetailContent,
    props: { file, onDelete },
    snapPoints: ['55%', '70%'],
    onClose: onDismiss,
  });
}

const styles = StyleSheet.create({
  centred: { textAlign: 'center' },
  preview: { alignItems: 'center' },
  path: { flexDirection: 'row', alignItems: 'center' },
  grow: { flex: 1 },
  /** Breaks where the row ends, also in a browser. */
  text: { flex: 1, minWidth: 0 },
});
