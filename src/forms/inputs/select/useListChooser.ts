/**
 * Opens a list in a sheet, one at a time, and tells once when it has closed, in whatever way.
 */
import { useEffect, useRef, useState } from 'react';
import { Keyboard, View } from 'react-native';
import type { PlainObject } from '@/core/util/objects';
import type { SelectConfig } from '@/forms/inputs/kit/inputConfigs';
import { useModal } from '@/shared/ui/modals/useModal';
import { useBrandMasterId } from '@/shared/ui/theme/ThemeProvider';
import { ListContent } from './ListContent';

interface Request {
  readonly config: SelectConfig;
  readonly value: unknown;
  readonly onSelect: (item: PlainObject) => void;
  readonly onClose: () => void;
}

interface ListChooser {
  readonly isOpen: boolean;
  readonly open: (request: Request) => void;
  readonly close: () => void;
}

interface OpenSheet {
  id?: string;
  isClosing: boolean;
}

export function useListChooser(): ListChooser {
  const { showBottomSheet, hideBottomSheet } = useModal();
  const masterId = useBrandMasterId() ?? undefined;
  const [isOpen, setOpen] = useState(false);
  const sheet = useRef<OpenSheet | null>(null);

  const close = () => {
    const { current } = sheet;
    if (!current) return;
    // Until the sheet has its id, it can only be told to close as soon as it has.
    current.isClosing = true;
    if (current.id) hideBottomSheet(current.id);
  };
  const closeLatest = useRef(close);
  useEffect(() => {
    closeLatest.current = close;
  });
  useEffect(() => () => closeLatest.current(), []);

  const open = async ({ onClose, ...props }: Request) => {
    if (sheet.current) return;
    const opened: OpenSheet = { isClosing: false };
    sheet.current = opened;
    setOpen(true);
    Keyboard.dismiss();
    opened.id = await showBottomSheet({
      component: ListContent,
      props,
      snapPoints: ['100%'],
      enableDynamicSizing: false,
      contentScroll: false,
      contentWrapper: View,
      masterId,
      onClose: () => {
        sheet.current = null;
        setOpen(false);
        onClose();
      },
    });
    if (opened.isClosing) hideBottomSheet(opened.id);
  };
  return { isOpen, open, close };
}
