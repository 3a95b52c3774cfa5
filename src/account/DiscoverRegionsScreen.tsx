/** The countries whose brands people hear of in Discover. Where they are comes first, and always stays. */
import { useFocusEffect, useNavigation, useRoute } from '@react-navigation/native';
import { useEffect, useMemo, useRef, useState } from 'react';
import { Pressable, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { getAllCountries, getCountryName, getFlagEmoji } from '@/core/countries/countries';
import { useTranslation } from '@/core/i18n/useTranslation';
import { getLanguage } from '@/core/locale/locale';
import { BASE_SETTINGS } from '@/core/settings/baseSettings';
import { useCountry } from '@/settings/installation/hooks/useCountry';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { SwipeableListProvider } from '@/shared/ui/lists/SwipeableList';
import { SwipeableRow } from '@/shared/ui/lists/SwipeableRow';
import { useScreenBackHandler } from '@/shared/ui/motion/useScreenBackHandler';
import { useSectionStyle, useStaggerEntrance } from '@/shared/ui/motion/useStaggerEntrance';
import { OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { SPRING_DAMP_ENTRANCE } from '@/shared/ui/theme/motion';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { Page } from './Page';
import { navigate } from './parts/navigate';
import { Row, Rows } from './parts/Rows';

/**
 * The limit is held against the whole list, current country included. With a limit of 5, for
 * instance, four more could be added beside the current one.
 */
const { max } = BASE_SETTINGS.App.region;
/**
 * Kept outside the component so that each render hands the hook the same object. It declares a
 * single section, which is why the screen asks for the style of section 0 and no other.
 */
const ENTRANCE = { sections: 1, initialTranslateY: 16, contentBaseDelay: 150, spring: SPRING_DAMP_ENTRANCE };

interface DiscoverRegionsParams {
  readonly currentRegions?: readonly string[];
  /** Told once, when the screen is left, and only of a change. */
  readonly onSave?: (regions: readonly string[]) => unknown;
}

/**
 * Order counts: ['SG', 'MY'] joins to "SG,MY" and ['MY', 'SG'] to "MY,SG", so a mere change of
 * order is a change. Joining works as a comparison because country codes hold no commas.
 */
const isSameList = (one: readonly string[], other: readonly string[]): boolean => one.join() === other.join();

/**
 * The state is `chosen`; the list on screen, `regions`, is derived from it and the current
 * country. Adding and deleting touch only `chosen`, and nothing is handed to the caller until the
 * screen is removed.
 */
export function DiscoverRegionsScreen() {
  const { currentRegions = [], onSave }: DiscoverRegionsParams = useRoute().params ?? {};
  const navigation = useNavigation();
  const { t } = useTranslation();
  const { spacing } = useTheme();
  const country = useCountry();
  const list = useRef<{ closeActive(): void }>(null);
  const entrance = useStaggerEntrance(ENTRANCE);
  const arriving = useSectionStyle(entrance, 0);
  useFocusEffect(entrance.enter);
  useScreenBackHandler();

  // Frozen at the first render as the list to compare with on leaving. Without it the default `[]`
  // would be a new array on each render, and the effect below, which depends on it, would
  // subscribe again each time.
  const [opened] = useState(() => currentRegions);
  // Codes that the country list doesn't know are dropped once, at the start. `opened` keeps them,
  // so with ['SG', 'XX'] and SG as the current country, leaving compares "SG" with "SG,XX" and
  // calls `onSave` though nobody touched the list.
  const [chosen, setChosen] = useState(() => {
    const known = new Set(getAllCountries(getLanguage()).map(({ code }) => code));
    return opened.filter((code) => known.has(code));
  });
  // People travel, also while the page is open.
  const regions = useMemo(() => [country, ...chosen.filter((code) => code !== country)], [country, chosen]);

  // Rewritten on every render, so the listener below can be registered once and still read the
  // newest list and callback. Reading `regions` directly there would save the list as it was when
  // the effect last ran.
  const latest = useRef({ regions, onSave });
  latest.current = { regions, onSave };
  const isSaved = useRef(false);
  useEffect(
    () =>
      navigation.addListener('beforeRemove', () => {
        // `beforeRemove` can fire more than once for one screen, for example when another listener
        // holds the removal back and it is tried again. The flag is set before the comparison, so
        // the first event settles the matter even if it found no change.
        if (isSaved.current) return;
        isSaved.current = true;
        if (!isSameList(latest.current.regions, opened)) latest.current.onSave?.(latest.current.regions);
      }),
    [navigation, opened],
  );

  const add = () => {
    list.current?.closeActive();
    navigate('SearchRegion', {
      excludeRegions: regions,
      // The check runs against the list at the moment of choosing, not the one that was excluded
      // when the search opened. A code that is already there returns the same array, so React has
      // nothing to update and no second row with the same key can appear.
      onSelect: (code: string) => setChosen((known) => (known.includes(code) ? known : [...known, code])),
    });
  };
  return (
    <Page title={t('me.regions')} onScrollBeginDrag={() => list.current?.closeActive()}>
      <Animated.View style={[{ gap: spacing.lg }, arriving]}>
        <OrvikText color="secondary">{t('regions.description')}</OrvikText>
        <SwipeableListProvider ref={list}>
          <Rows>
            {regions.map((code) => (
              <Region
                key={code}
                code={code}
                isCurrent={code === country}
                onDelete={() => setChosen((known) => known.filter((other) => other !== code))}
              />
            ))}
          </Rows>
        </SwipeableListProvider>
        {regions.length < max ? (
          <OrvikButton
            variant="clear"
            size="sm"
            icon={{ name: 'add', type: 'material' }}
            title={t('regions.add')}
            onPress={add}
            style={{ alignSelf: 'flex-start' }}
          />
        ) : (
          <OrvikText size="caption2" color="secondary">
            {t('regions.maxRegions', { count: max })}
          </OrvikText>
        )}
      </Animated.View>
    </Page>
  );
}

interface RegionProps {
  readonly code: string;
  readonly isCurrent: boolean;
  readonly onDelete: () => void;
}

/**
 * Removal takes two steps. The close button only sets `isLeaving`, which asks `SwipeableRow` to
 * collapse; the code leaves the list when that row calls `onDelete`. Calling `onDelete` straight
 * from the button would unmount the row before it could collapse.
 */
function Region({ code, isCurrent, onDelete }: RegionProps) {
  const { t } = useTranslation();
  const { colors, size } = useTheme();
  const [isLeaving, setLeaving] = useState(false);
  const name = getCountryName(code, getLanguage()) ?? code;
  // The row has a button of its own for keys and screen readers; this one shows that it can go.
  const remove = (
    <Pressable
      aria-hidden
      focusable={false}
      hitSlop={size.m12}
      onPress={() => setLeaving(true)}
      style={{ width: size.m20, alignItems: 'center' }}
    >
      <OrvikIcon name="close" type="material" size="title1" color="secondary" />
    </Pressable>
  );
  // The current country can be neither swiped nor closed: swiping is disabled and `right` is null.
  // Both conditions are needed, since each shuts one of the two ways to remove a row.
  return (
    <SwipeableRow enabled={!isCurrent} name={name} collapsing={isLeaving} onDelete={onDelete}>
      <View style={{ backgroundColor: colors.background.grouped }}>
        <Row
          emoji={getFlagEmoji(code)}
          leftContainerStyle={null}
          title={name}
          subtitle={isCurrent ? t('regions.current') : undefined}
          right={isCurrent ? null : remove}
        />
      </View>
    </SwipeableRow>
  );
}
