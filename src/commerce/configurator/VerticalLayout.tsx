/** All choices of a product on one page, and a page for each piece when there are several. */
import { type ReactNode, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { FadeIn, FadeOut, LayoutAnimationConfig, SlideOutLeft } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useTranslation } from '@/core/i18n/useTranslation';
import type { PlainObject } from '@/core/util/objects';
import type { FormHandle } from '@/forms/form/BaseForm';
import { StepperControls } from '@/forms/inputs/stepper/StepperControls';
import { useWindowSize } from '@/platform/windowSize';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { Header } from '@/shared/ui/headers/Header';
import { useKeyboard } from '@/shared/ui/motion/useKeyboard';
import { PageDots } from '@/shared/ui/pager/PageDots';
import { NEIGHBOUR_SCALE, Pager } from '@/shared/ui/pager/Pager';
import { Announced } from '@/shared/ui/primitives/Announced';
import { Speaker } from '@/shared/ui/primitives/Speaker';
import { unreachable } from '@/shared/ui/primitives/unreachable';
import { Toolbar, type ToolbarItem } from '@/shared/ui/scrolling/Toolbar';
import { BOTTOM_INSET_FALLBACK, getBottomInsetPadding } from '@/shared/ui/theme/layout';
import { DURATION_FAST, DURATION_STANDARD } from '@/shared/ui/theme/motion';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { ConfigForm } from './ConfigForm';
import type { LayoutProps } from './layout';
import { useContentEntrance } from './useContentEntrance';
import { usePieces } from './usePieces';

/**
 * Goes by the greatest quantity allowed and not by the present one: a maximum of 5 brings Several
 * even while there is one piece. Without a quantityConfig the maximum counts as 1.
 */
export function VerticalLayout(props: LayoutProps) {
  return (props.quantityConfig?.max ?? 1) > 1 ? <Several {...props} /> : <One {...props} />;
}

function One({ fields, initialValues, imageUrl, onSubmit, onConfigureNested, ...frame }: LayoutProps) {
  const { t } = useTranslation();
  const form = useRef<FormHandle>(null);
  // A copy for the price alone; what is submitted is read from the form itself.
  const [values, setValues] = useState(initialValues);
  // Keeps the button disabled until the form has reported that it is valid.
  const [isValid, setValid] = useState(false);
  const submit = async () => {
    if (form.current && (await form.current.trigger(undefined, { shouldFocus: true }))) {
      onSubmit([form.current.getValues()]);
    }
  };
  const remove = {
    id: 'remove',
    position: 'left',
    icon: { name: 'trash-o' },
    color: 'error',
    accessibilityLabel: t('buttons.delete'),
    // An empty list is the answer that stands for removal; Several gives the same one from its
    // counter.
    onPress: () => onSubmit([]),
  } as const;
  return (
    <Frame {...frame} pieces={[values]} isComplete={isValid} items={frame.isEditMode ? [remove] : []} onSubmit={submit}>
      <ConfigForm
        ref={form}
        {...{ fields, imageUrl, onConfigureNested }}
        defaultValues={initialValues}
        onValuesChange={setValues}
        onValidityChange={setValid}
      />
    </Frame>
  );
}

/**
 * The pieces and their values live in usePieces. This passes on what each form reports, and reads
 * the count, the price and the completeness back from there.
 */
function Several({
  fields,
  initialValues,
  imageUrl,
  quantityConfig,
  onSubmit,
  onConfigureNested,
  ...frame
}: LayoutProps) {
  const { width } = useWindowSize();
  const { spacing, colors } = useTheme();
  // The fallback satisfies the types, as VerticalLayout comes here only with a maximum above 1.
  const counts = quantityConfig ?? { min: 1, max: 1, default: 1 };
  const list = usePieces(counts, initialValues);
  // Count and price go by the pieces that stay, pager and dots by list.pieces, so the two lists
  // aren't interchangeable.
  const count = list.staying.length;
  // Zero until the first layout. The Pager takes its height as a number and is held back until
  // there is one.
  const [height, setHeight] = useState(0);
  /** Their values are kept aside, so the price has to be told of a change. */
  const [, redraw] = useState({});

  // collect can come back without pieces, and then nothing is submitted.
  const submit = async () => {
    const pieces = await list.collect();
    if (pieces) onSubmit(pieces);
  };
  // When list.remove reports that it took nothing away, the answer is an empty list. The counter
  // lets people step down from a single piece in edit mode only; otherwise the button is disabled
  // there.
  const remove = () => {
    if (!list.remove()) onSubmit([]);
  };
  // Pages are keyed by the piece's id and not by position, so a form keeps its state when a piece
  // before it goes. The parallax offset is the margin left beside a scaled neighbour: a width of
  // 400, a spacing of 32 and a scale of 0.9 give (400 - 336 · 0.9) / 2 = 48.8.
  return (
    <Frame
      {...frame}
      pieces={list.staying.map(list.valuesOf)}
      isComplete={list.isComplete}
      counter={
        <StepperControls
          value={count}
          name={frame.title}
          isPieces
          onDecrement={remove}
          onIncrement={list.add}
          decrementDisabled={count <= 1 && !frame.isEditMode}
          incrementDisabled={count >= counts.max}
          style={styles.centred}
        />
      }
      onSubmit={submit}
    >
      <View style={styles.fill} onLayout={({ nativeEvent }) => setHeight(nativeEvent.layout.height)}>
        {/* Pages go by themselves only, not with the whole screen. */}
        <LayoutAnimationConfig skipExiting>
          {height > 0 ? (
            <Pager
              ref={list.pager}
              items={list.pieces}
              keyOf={({ id }) => id}
              width={width}
              height={height}
              parallaxOffset={(width - (width - 2 * spacing.xxl) * NEIGHBOUR_SCALE) / 2}
              onSettle={list.setActiveIndex}
              renderItem={(piece, index) => (
                <Animated.View
                  entering={FadeIn.duration(DURATION_STANDARD)}
                  exiting={index === 0 ? SlideOutLeft.duration(DURATION_STANDARD) : FadeOut.duration(DURATION_FAST)}
                  style={styles.fill}
                  {...unreachable(index !== list.activeIndex)}
                >
                  <ConfigForm
                    ref={(form) => void list.forms.set(piece.id, form)}
                    {...{ fields, imageUrl, onConfigureNested }}
                    defaultValues={list.valuesOf(piece)}
                    place={count > 1 ? `${index + 1}/${list.pieces.length}` : undefined}
                    onValuesChange={(values) => {
                      list.note(piece, values);
                      // A fresh object never equals the last state, so React renders again, and
                      // the price is read from what note has just kept.
                      redraw({});
                    }}
                    onValidityChange={(isValid) => list.noteValidity(piece, isValid)}
                  />
                </Animated.View>
              )}
            />
          ) : null}
        </LayoutAnimationConfig>
      </View>
      <PageDots
        count={list.pieces.length}
        index={list.activeIndex}
        name={frame.title}
        color={colors.text.primary}
        onTurn={list.turnTo}
      />
    </Frame>
  );
}

interface FrameProps extends Pick<LayoutProps, 'title' | 'submitText' | 'formatPrice' | 'onCancel'> {
  readonly pieces: readonly PlainObject[];
  readonly isComplete: boolean;
  readonly items?: readonly ToolbarItem[];
  /** Of the pieces, where there can be several. */
  readonly counter?: ReactNode;
  /**
   * The result is unknown so that the async handlers of One and Several fit as well as plain ones.
   */
  readonly onSubmit: () => unknown;
  readonly children: ReactNode;
}

function Frame({
  title,
  submitText,
  formatPrice,
  pieces,
  isComplete,
  items = [],
  counter,
  onSubmit,
  onCancel,
  children,
}: FrameProps) {
  const { colors, spacing, size } = useTheme();
  const { bottom } = useSafeAreaInsets();
  const entrance = useContentEntrance();
  // Shapes the empty view at the very bottom, which holds the buttons above the keyboard; the
  // padding for the bottom inset is handed in as its least height.
  const { heightStyle } = useKeyboard({
    offset: spacing.sm,
    minHeight: getBottomInsetPadding(bottom, spacing[BOTTOM_INSET_FALLBACK]),
  });
  // An empty price is dropped together with its dot: 'Add' and 'S$5.00' give 'Add · S$5.00', while
  // 'Add' without a price stays 'Add'.
  const submitTitle = [submitText, formatPrice(pieces)].filter(Boolean).join(' · ');
  const submit: ToolbarItem = {
    id: 'submit',
    position: 'center',
    render: () => (
      <Announced key="submit" onlyChanges words={submitTitle} style={styles.fill}>
        <OrvikButton
          title={submitTitle}
          disabled={!isComplete}
          onPress={onSubmit}
          style={[styles.fill, { minHeight: size.m48 }]}
        />
      </Announced>
    ),
  };
  return (
    <View style={[styles.fill, { backgroundColor: colors.background.primary }]}>
      <Header kind="over" title={title} onLeave={onCancel} />
      <Speaker isBelowTitle />
      <Animated.View style={[styles.fill, entrance.style]} pointerEvents={entrance.pointerEvents}>
        <View style={styles.fill}>{children}</View>
        {counter}
        <Toolbar
          items={[...items, submit]}
          groupStyles={WIDE_SUBMIT}
          style={[styles.spread, { paddingTop: spacing.sm, paddingHorizontal: spacing.xl }]}
        />
      </Animated.View>
      <Animated.View style={heightStyle} />
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  centred: { alignSelf: 'center' },
  spread: { justifyContent: 'space-between' },
});

/**
 * Has to stand below styles, which it reads while the module loads. It lets the centre group take
 * the room that is left, so the button becomes wide.
 */
const WIDE_SUBMIT = { center: { containerStyle: styles.fill } };
