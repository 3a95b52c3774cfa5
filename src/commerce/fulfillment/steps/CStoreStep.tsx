/** Finds a convenience store near an address. */

import { useEffect, useRef, useState } from 'react';
import { View } from 'react-native';
import { errMessage } from '@/core/errors/userMessage';
import { useTranslation } from '@/core/i18n/useTranslation';
import { logger } from '@/core/log/logger';
import { getPartyServices } from '@/core/services';
import { AddressSession } from '@/forms/inputs/special/address/addressSession';
import type { ShownSuggestion } from '@/forms/inputs/special/address/suggestionTexts';
import type { AddressSuggestion } from '@/location/geocoding/types';
import { formatDistance } from '@/places/travelTexts';
import { ListItem } from '@/shared/ui/controls/ListItem';
import { AnnouncedText } from '@/shared/ui/primitives/Announced';
import { OrvikLoading } from '@/shared/ui/primitives/OrvikLoading';
import { SearchBar } from '@/shared/ui/search/SearchBar';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { getMatchingZones } from '../../bag/zones';
import type { PickupRules } from '../../policy/bagPolicy';
import { type FoundStore, lookUpStores } from './cstores';
import { StepFrame, type StepProps } from './StepFrame';

const log = logger('FulfillmentCStoreLookup');
const AFTER_TYPING_MS = 500;
const MOST_STORES = 10;

interface CStoreStepProps extends StepProps<FoundStore> {
  readonly rules: Pick<PickupRules, 'lookup' | 'brands' | 'countries' | 'pricing'>;
}

type Found =
  | { readonly kind: 'searching' }
  | { readonly kind: 'addresses'; readonly list: readonly ShownSuggestion[] }
  | { readonly kind: 'stores'; readonly list: readonly FoundStore[] }
  | { readonly kind: 'nothing'; readonly reason: string };

const nothing = (reason: string): Found => ({ kind: 'nothing', reason });

export function CStoreStep({ rules, onAnswer, ...step }: CStoreStepProps) {
  const { t } = useTranslation();
  const { spacing, size } = useTheme();
  const search = getPartyServices().locationService;
  const [session] = useState(() => new AddressSession(search));
  const [text, setText] = useState('');
  const [found, setFound] = useState<Found>();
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

  const ask = async (work: () => Promise<Found>) => {
    question.current += 1;
    const own = question.current;
    const answer = await work().catch((cause: unknown) => {
      log.warn('Nothing is found', {}, cause);
      return nothing(errMessage(cause));
    });
    if (question.current === own) setFound(answer);
  };
  const type = (next: string) => {
    setText(next);
    question.current += 1;
    clearTimeout(timer.current);
    if (!next.trim()) {
      setFound(undefined);
      return;
    }
    // Stores near another address would answer a question that is no longer asked.
    setFound((before) => (before?.kind === 'addresses' ? before : { kind: 'searching' }));
    const suggest = async (): Promise<Found> => {
      const list = await session.suggest(next, { countries });
      return list.length > 0 ? { kind: 'addresses', list } : nothing(t('common.noMatch'));
    };
    timer.current = setTimeout(() => void ask(suggest), AFTER_TYPING_MS);
  };
  const findStores = async (suggestion: AddressSuggestion): Promise<Found> => {
    const { position, country = countries?.[0], postCode, state } = await session.resolve(suggestion, { countries });
    if (!position) return nothing(t('bag.address.noStore'));
    const zones = rules.pricing?.zones ?? [];
    const isServed = zones.length === 0 || getMatchingZones({ country, postCode, state }, zones, country).length > 0;
    if (!isServed) return nothing(t('bag.address.notReachable'));
    const lookup = { url: rules.lookup ?? '', brands: rules.brands ?? [], position, placeId: suggestion.id };
    const list = (await lookUpStores(lookup)).slice(0, MOST_STORES);
    return list.length > 0 ? { kind: 'stores', list } : nothing(t('bag.address.noStore'));
  };
  const choose = (suggestion: AddressSuggestion) => {
    clearTimeout(timer.current);
    setText(suggestion.description);
    setFound({ kind: 'searching' });
    void ask(() => findStores(suggestion));
  };

  return (
    <StepFrame {...step} onAnswer={onAnswer}>
      <SearchBar value={text} onChangeText={type} placeholder={t('bag.address.find')} autoFocus />
      <View style={{ minHeight: size.m144, paddingTop: spacing.md }}>
        {found?.kind === 'searching' ? <OrvikLoading size="md" /> : null}
        {found?.kind === 'addresses'
          ? found.list.map((suggestion) => (
              <ListItem
                key={suggestion.id}
                title={suggestion.display}
                subtitle={suggestion.area}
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
                subtitle={store.distance === undefined ? undefined : formatDistance(store.distance, t)}
                image={store.brand?.logo ?? store.brand?.logos?.[0]?.thumbnail}
                onPress={() => onAnswer(store)}
              />
            ))
          : null}
        {found?.kind === 'nothing' ? (
          <AnnouncedText color="secondary" style={{ textAlign: 'center' }}>
            {found.reason}
          </AnnouncedText>
        ) : null}
      </View>
    </StepFrame>
  );
}
