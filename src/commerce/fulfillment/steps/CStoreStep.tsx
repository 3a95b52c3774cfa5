/** Finds a convenience store near an address. */
import { useEffect, useRef, useState } from 'react';
import { View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { logger } from '@/core/log/logger';
import { useAddressSearch } from '@/forms/inputs/special/address/addressSearch';
import { AddressSession } from '@/forms/inputs/special/address/addressSession';
import type { AddressSuggestion } from '@/location/geocoding/types';
import { ListItem } from '@/shared/ui/controls/ListItem';
import { SearchInputHeaderContent } from '@/shared/ui/headers/SearchInputHeaderContent';
import { OrvikLoading } from '@/shared/ui/primitives/OrvikLoading';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { getMatchingZones } from '../../bag/zones';
import type { PickupRules } from '../../bagPolicy';
import { type FoundStore, lookUpStores } from './cstores';
import { StepFrame, type StepProps } from './StepFrame';

const log = logger('FulfillmentCStoreLookup');
const AFTER_TYPING_MS = 500;
const MOST_STORES = 10;

interface CStoreStepProps extends StepProps<FoundStore> {
  readonly rules: Pick<PickupRules, 'lookup' | 'brands' | 'countries' | 'pricing'>;
}

type Found =
  | { readonly kind: 'addresses'; readonly list: readonly AddressSuggestion[] }
  | { readonly kind: 'stores'; readonly list: readonly FoundStore[]; readonly isUnserved?: boolean };

const NOTHING: Found = { kind: 'addresses', list: [] };

const formatDistance = (metres: number | undefined): string | undefined => {
  if (metres === undefined) return undefined;
  return metres < 1000 ? `${Math.round(metres)} m` : `${(metres / 1000).toFixed(1)} km`;
};

export function CStoreStep({ rules, onAnswer, ...step }: CStoreStepProps) {
  const { t } = useTranslation();
  const { spacing, size } = useTheme();
  const search = useAddressSearch();
  const [session] = useState(() => new AddressSession(search));
  const [text, setText] = useState('');
  const [found, setFound] = useState<Found | null>(NOTHING);
  /** Only the latest question's answer counts. */
  const question = useRef(0);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const countries = rules.countries ? [...rules.countries] : undefined;
  useEffect(
    () => () => {
      question.current = -1;
      clearTimeout(timer.current);
    },
    [],
  );

  const ask = async (work: () => Promise<Found>, otherwise: Found) => {
    question.current += 1;
    const own = question.current;
    const answer = await work().catch((cause: unknown) => {
      log.warn('Nothing is found', {}, cause);
      return otherwise;
    });
    if (question.current === own) setFound(answer);
  };
  const type = (next: string) => {
    setText(next);
    question.current += 1;
    clearTimeout(timer.current);
    if (!next.trim()) {
      setFound(NOTHING);
      return;
    }
    const suggest = async (): Promise<Found> => ({
      kind: 'addresses',
      list: await session.suggest(next, { countries }),
    });
    timer.current = setTimeout(() => void ask(suggest, NOTHING), AFTER_TYPING_MS);
  };
  const findStores = async (suggestion: AddressSuggestion): Promise<Found> => {
    const { position, country = countries?.[0], postCode, state } = await session.resolve(suggestion, { countries });
    if (!position) return { kind: 'stores', list: [] };
    const zones = rules.pricing?.zones ?? [];
    const isServed = zones.length === 0 || getMatchingZones({ country, postCode, state }, zones, country).length > 0;
    if (!isServed) return { kind: 'stores', list: [], isUnserved: true };
    const lookup = { url: rules.lookup ?? '', brands: rules.brands ?? [], position, placeId: suggestion.id };
    return { kind: 'stores', list: (await lookUpStores(lookup)).slice(0, MOST_STORES) };
  };
  const choose = (suggestion: AddressSuggestion) => {
    clearTimeout(timer.current);
    setText(suggestion.description);
    setFound(null);
    void ask(() => findStores(suggestion), { kind: 'stores', list: [] });
  };

  const emptyText = () => {
    if (found?.kind === 'stores') return t(found.isUnserved ? 'bag.address.notReachable' : 'bag.address.noStore');
    return text.trim() && question.current > 0 ? t('common.noMatch') : undefined;
  };
  return (
    <StepFrame {...step} onAnswer={onAnswer}>
      <SearchInputHeaderContent
        searchValue={text}
        onSearchChange={type}
        placeholder={t('bag.address.find')}
        autoFocus
      />
      <View style={{ minHeight: size.m144, paddingTop: spacing.md }}>
        {found === null ? <OrvikLoading size="md" /> : null}
        {found?.kind === 'addresses'
          ? found.list.map((suggestion) => (
              <ListItem
                key={suggestion.id}
                title={suggestion.structuredFormatting?.mainText ?? suggestion.description}
                subtitle={suggestion.structuredFormatting?.secondaryText}
                icon={{ name: 'location-2', color: 'secondary' }}
                onPress={() => choose(suggestion)}
              />
            ))
          : null}
        {found?.kind === 'stores'
          ? found.list.map((store) => (
              <ListItem
                key={store.id}
                title={store.name}
                subtitle={formatDistance(store.distance)}
                image={store.brand?.logo ?? store.brand?.logos?.[0]?.thumbnail}
                onPress={() => onAnswer(store)}
              />
            ))
          : null}
        {found?.list.length === 0 ? (
          <OrvikText color="secondary" aria-live="polite" style={{ textAlign: 'center' }}>
            {emptyText()}
          </OrvikText>
        ) : null}
      </View>
    </StepFrame>
  );
}
