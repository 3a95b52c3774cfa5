/** Opens what suits the items: a wheel for few, a list with a search for many. */
import { useState } from 'react';
import type { PlainObject } from '@/core/util/objects';
import type { InputProps } from '@/forms/inputs/kit/contract';
import type { SelectConfig } from '@/forms/inputs/kit/inputConfigs';
import { useInputSurface } from '@/forms/inputs/kit/useInputSurface';
import { type PickerContent, usePickerSurface } from '@/forms/inputs/pickers/usePickerSurface';
import { useLabelTranslator } from '@/forms/labels/useLabelTranslator';
import { useModal } from '@/shared/ui/modals/useModal';
import { iconOf } from './iconOf';
import { ListContent, type ListContentProps } from './ListContent';
import { fieldText, labelField, valueField } from './listItems';

/** More than these are found faster by a search. */
const WHEEL_LIMIT = 20;

/**
 * In auto mode the threshold itself still belongs to the wheel: 20 items give a wheel, 21 a list.
 * An explicit mode ignores the count.
 */
function isList({ mode = 'auto', threshold = WHEEL_LIMIT, data }: SelectConfig): boolean {
  if (mode === 'auto') return (data?.length ?? 0) > threshold;
  return mode === 'list' || mode === 'nativeList';
}

interface Choice {
  readonly config: SelectConfig;
  /** What the field is called. */
  readonly label: string;
  /** Nothing when it is none of the items'. */
  readonly value: unknown;
  readonly listItemStyles?: ListContentProps['listItemStyles'];
  readonly onChoose: (value: unknown) => void;
}

/** Without a wheel there is a list for everything. */
export function useChooser({ onFocus, onBlur }: Pick<InputProps, 'onFocus' | 'onBlur'>, wheelContent?: PickerContent) {
  // Set by the reports of the surfaces and not by the call to open, so it changes together with
  // what the field's owner is told.
  const [isOpen, setOpen] = useState(false);
  /** Drawn by the field itself, since a window of the phone's belongs to whoever opens it. */
  const [page, setPage] = useState<ListContentProps | null>(null);
  const translateLabel = useLabelTranslator();
  // Both surfaces report through this, so the owner can't tell a wheel from a list by its focus
  // and blur.
  const report = {
    onFocus: () => {
      setOpen(true);
      onFocus?.({});
    },
    onBlur: () => {
      setOpen(false);
      onBlur?.({});
    },
  };
  // Both surfaces are set up on each render, because hooks may not depend on which chooser is
  // opened later.
  const wheel = usePickerSurface(report, wheelContent);
  const list = useInputSurface(report);
  const { showBottomSheet, hideBottomSheet } = useModal();

  const openList = ({ config, label, value, listItemStyles, onChoose }: Choice) => {
    const onSelect = (item: PlainObject) => onChoose(item[valueField(config)]);
    const props = { config: { ...config, modalTitle: config.modalTitle || label }, value, listItemStyles, onSelect };
    if (config.mode === 'nativeList') {
      // Does nothing until the page is opened. The closing callback below calls it through an
      // arrow function, so that it finds the later assignment; passed directly, it would stay this
      // empty one.
      let end = () => {};
      list.open(
        async ({ onClose }) => {
          // Takes the page away first and then tells the surface that it has closed.
          end = () => {
            setPage(null);
            onClose();
          };
          // The page closes by way of the surface, so a choice and a swipe take the same route as
          // a close from the field.
          setPage({ ...props, onClose: list.close });
          return 'page';
        },
        () => end(),
      );
      return;
    }
    list.open(
      (given) =>
        showBottomSheet({
          ...given,
          component: ListContent,
          props,
          snapPoints: ['100%'],
          enableDynamicSizing: false,
          contentScroll: false,
        }),
      hideBottomSheet,
    );
  };
  const openWheel = ({ config, label, value, onChoose }: Choice) => {
    // The wheel gets plain entries with translated labels, so it needs to know nothing of the
    // field's mappings.
    const data = config.data?.map((item) => ({
      label: translateLabel(fieldText(item, labelField(config))),
      value: item[valueField(config)],
      icon: iconOf(item[config.itemMapping?.icon ?? 'icon']),
    }));
    wheel.open('dataPicker', { data, labelKey: 'label', 'aria-label': label, initialValue: value }, onChoose);
  };
  // Without content for a wheel, even the mode 'picker' opens a list.
  const open = (choice: Choice) => (!wheelContent || isList(choice.config) ? openList(choice) : openWheel(choice));
  // It isn't recorded which of the two is open, so both are told to close.
  const close = () => {
    wheel.close();
    list.close();
  };
  return { isOpen, page, open, close };
}
