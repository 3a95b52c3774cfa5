import { Fragment, type ReactNode } from 'react';
import { View } from 'react-native';
import { Divider } from '@/shared/ui/controls/Divider';
import { SwipeableListProvider } from '@/shared/ui/lists/SwipeableList';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { BagItem } from '../../bagRecord';
import { createSectionStyles, ITEM_IMAGE_SIZE_KEY, useNewIds } from '../frame';
import { ItemRow, type ItemRowSettings } from './ItemRow';
import { PutBack, type PutBackProps } from './PutBack';

interface ItemSectionProps extends ItemRowSettings {
  readonly items: readonly BagItem[];
  /** What can't come the way that the person has chosen. */
  readonly mismatchedIds: readonly string[];
  readonly mostOf: (item: BagItem) => number | undefined;
  readonly putBack?: PutBackProps;
  /** Below them, on the same ground. */
  readonly children?: ReactNode;
}

export function ItemSection({ items, mismatchedIds, mostOf, putBack, children, ...settings }: ItemSectionProps) {
  const theme = useTheme();
  const { spacing, size } = theme;
  const frame = createSectionStyles(theme);
  const newIds = useNewIds(items.map(({ id }) => id));
  return (
    <View style={[frame.container, { marginTop: spacing.sm }]}>
      <View style={frame.content}>
        <SwipeableListProvider>
          {items.map((item, index) => (
            <Fragment key={item.id}>
              {index > 0 ? (
                <Divider
                  color="tertiary"
                  style={{ marginLeft: 2 * spacing.md + size[ITEM_IMAGE_SIZE_KEY], marginRight: spacing.md }}
                />
              ) : null}
              <ItemRow
                {...settings}
                item={item}
                isNew={newIds.has(item.id)}
                isMismatched={mismatchedIds.includes(item.id)}
                most={mostOf(item)}
              />
            </Fragment>
          ))}
        </SwipeableListProvider>
        {children}
      </View>
      {putBack ? <PutBack {...putBack} /> : null}
    </View>
  );
}
