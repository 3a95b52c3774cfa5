/** Adds or changes a place of a card, or a personal address: a map under a pin, and the form over its lower part. */
import { BottomSheetScrollView } from '@gorhom/bottom-sheet';
import { useRoute } from '@react-navigation/native';
import { useEffect, useRef, useState } from 'react';
import { Keyboard, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { resolveAddress } from '@/core/addresses/addresses';
import { emitSystemEvent } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { useTranslation } from '@/core/i18n/useTranslation';
import { logger } from '@/core/log/logger';
import { PermissionFeature } from '@/core/permissions/vocabulary';
import { getPartyServices } from '@/core/services';
import type { Place } from '@/data/records/places/place';
import type { GeocodedAddress } from '@/location/geocoding/types';
import type { Coordinates } from '@/location/types';
import { useWindowSize } from '@/platform/windowSize';
import { checkLocationPermission } from '@/settings/permissions/locationPermission';
import { useDoNotDisturb } from '@/shared/ui/browser/useDoNotDisturb';
import { IconButton } from '@/shared/ui/buttons/IconButton';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { PermissionDialog } from '@/shared/ui/dialogs/PermissionDialog';
import { Header } from '@/shared/ui/headers/Header';
import { useScreenBackHandler } from '@/shared/ui/motion/useScreenBackHandler';
import { useCloseScreen } from '@/shared/ui/navigation/useCloseScreen';
import { showSystemDialog } from '@/shared/ui/overlays/showSystemDialog';
import { showErrorToast, showInfoToast } from '@/shared/ui/overlays/toasts';
import { unreachable } from '@/shared/ui/primitives/unreachable';
import { getBottomInsetPadding, SCROLLVIEW_PROPS } from '@/shared/ui/theme/layout';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { useGaodeCoverage } from '../map/gaodeCoverage';
import { PinnedSheet } from '../map/PinnedSheet';
import { PlaceEditForm, type PlaceFormHandle, type PlaceFormValues } from '../PlaceEditForm';
import { getCategoryLabel, getPlaceCoords } from '../placeFacts';
import { type PinMapHandle, PinMapView } from './PinMapView';
import { buildAddress, type KnownAddress, placeToFormData, toPlaceRecord } from './placeRecord';
import { describePosition, findAddress, findOwnPosition, findSurroundings } from './positions';

const EMITTER = 'PlaceEditScreen';
const log = logger(EMITTER);
const SNAP_POINTS = ['40%', '100%'];
const MAP_SHARE = 0.6;
/** The map reaches a little below the sheet's round corners. */
const BELOW_SHEET = 28;

interface PlaceEditParams {
  readonly cardId?: string;
  readonly placeId?: string;
  readonly placeType?: 'place' | 'address';
  readonly value?: PlaceFormValues | null;
  readonly addressType?: string;
  readonly placeCategory?: string;
  readonly onSuccess?: (address: PlaceFormValues) => unknown;
  readonly onDelete?: () => unknown;
  readonly canDelete?: boolean;
}

/** What the screen begins with. */
interface Entry {
  readonly place: Place | null;
  readonly values: PlaceFormValues;
  readonly position: Coordinates | null;
  /** It was there before; only an id doesn't tell, for a new address has none until the whole form is saved. */
  readonly isKnown: boolean;
}

async function readEntry({ placeId, value, addressType }: PlaceEditParams): Promise<Entry> {
  const place = placeId ? await getPartyServices().placeRepository.findById(placeId) : null;
  if (place) {
    return { place, values: placeToFormData(place), position: getPlaceCoords(place) ?? null, isKnown: true };
  }
  // An empty form would add it anew.
  if (placeId && !value) throw new Error('The place was deleted meanwhile');
  const isKnown = Boolean(value?.id || value?.address);
  const values = { ...value, type: value?.type || addressType || 'others' };
  return { place: null, values, position: value?.position ?? null, isKnown };
}

export function PlaceEditScreen() {
  const params = (useRoute().params ?? {}) as PlaceEditParams;
  const first = useRef(params);
  const leave = useCloseScreen();
  const { t } = useTranslation();
  const [entry, setEntry] = useState<Entry | null>(null);
  useDoNotDisturb();
  useScreenBackHandler();

  useEffect(() => {
    let isGone = false;
    readEntry(first.current).then(
      (found) => {
        if (!isGone) setEntry(found);
      },
      (cause: unknown) => {
        log.warn('A place could not be read', { placeId: first.current.placeId }, cause);
        if (isGone) return;
        void showErrorToast(t('places.failed.open'));
        leave();
      },
    );
    return () => {
      isGone = true;
    };
  }, [leave, t]);
  return entry && <PlaceEditor {...first.current} entry={entry} />;
}

interface Offer {
  readonly text: string;
  readonly address: GeocodedAddress;
}

const textOf = (address: GeocodedAddress): string => resolveAddress(address).short || address.formatted || '';

function PlaceEditor({
  entry,
  cardId,
  placeType = 'place',
  addressType,
  placeCategory,
  onSuccess,
  onDelete,
  canDelete = false,
}: PlaceEditParams & { readonly entry: Entry }) {
  const { t } = useTranslation();
  const leave = useCloseScreen();
  const { spacing } = useTheme();
  const { height } = useWindowSize();
  const { bottom } = useSafeAreaInsets();
  const form = useRef<PlaceFormHandle>(null);
  const map = useRef<PinMapHandle>(null);
  const [position, setPosition] = useState(entry.position);
  /** Where the map opens as long as there is no position. */
  const [surroundings, setSurroundings] = useState<Coordinates | null>(null);
  const [offer, setOffer] = useState<Offer | null>(null);
  const [isSaving, setSaving] = useState(false);
  const [isCovered, setCovered] = useState(false);
  const isAddress = placeType === 'address';
  const { place, values: defaults, isKnown } = entry;

  /** The address that the text in the form belongs to: only what was written there counts. */
  const known = useRef<KnownAddress | null>(null);
  known.current ??= firstAddress(entry);
  /** The text that was last written without the person's hand. */
  const baseline = useRef(defaults.address || undefined);
  const lastPosition = useRef(defaults.position);
  /** The text that the position was found for. One that was chosen on the map holds for whatever is written. */
  const locatedText = useRef(entry.position ? defaults.address : undefined);
  const isChosenOnMap = useRef(false);
  /** Of several moves of the map the last one counts. */
  const moves = useRef(0);

  const checkCoverage = useGaodeCoverage(defaults.country);

  const write = (address: GeocodedAddress) => {
    const text = textOf(address);
    const values = form.current?.getValues();
    known.current = { text, parts: address };
    baseline.current = text;
    locatedText.current = text;
    if (!isKnown && !isAddress && !values?.addressName && address.placeName) {
      form.current?.setValue('addressName', address.placeName);
    }
    form.current?.setValue('address', text);
    if (address.postCode) form.current?.setValue('postCode', address.postCode);
    if (address.country) form.current?.setValue('country', address.country);
    setOffer(null);
  };

  const describe = async (at: Coordinates, isFirst = false) => {
    moves.current += 1;
    const move = moves.current;
    const address = await describePosition(at).catch(() => null);
    if (move !== moves.current) return;
    checkCoverage(address?.country);
    const text = address && textOf(address);
    if (!address || !text) return setOffer(null);
    const present = form.current?.getValues().address ?? '';
    const mayWrite = isFirst ? !present : !isKnown && present === baseline.current;
    if (mayWrite) write(address);
    else setOffer(text === present ? null : { text, address });
  };
  const latest = useRef({ describe });
  useEffect(() => {
    latest.current = { describe };
  });

  // A place without a position is looked for; the person may have moved the map before it is found.
  useEffect(() => {
    if (entry.position) return;
    let isGone = false;
    const locate = async () => {
      const { address, country } = entry.values;
      const own = entry.isKnown ? null : await findOwnPosition();
      const found = own ?? (await findAddress(entry.values));
      const around = found ? null : await findSurroundings(country);
      if (isGone || moves.current > 0) return;
      setSurroundings(around);
      if (!found) return;
      setPosition(found);
      if (own) await latest.current.describe(own, true);
      else locatedText.current = address;
    };
    locate().catch((cause: unknown) => log.warn('A place to begin at was not found', {}, cause));
    return () => {
      isGone = true;
    };
  }, [entry]);
  useEffect(
    () => () => {
      moves.current = Number.NaN;
    },
    [],
  );

  const handleValues = (values: PlaceFormValues) => {
    const { position: chosen } = values;
    const { current: last } = lastPosition;
    lastPosition.current = chosen;
    if (!chosen || (chosen.lat === last?.lat && chosen.lng === last.lng)) return;
    moves.current += 1;
    isChosenOnMap.current = false;
    setPosition(chosen);
    setOffer(null);
    map.current?.moveTo(chosen);
  };
  const handleSuggestion = (address: GeocodedAddress) => {
    const text = form.current?.getValues().address ?? '';
    known.current = { text, parts: address };
    baseline.current = text;
    if (form.current?.getValues().position) locatedText.current = text;
  };

  /** An address that was typed lies neither where the phone is nor where the former one was. */
  const locate = async (values: PlaceFormValues): Promise<Coordinates | undefined> => {
    const isItsOwn = isChosenOnMap.current || locatedText.current === values.address;
    return (isItsOwn && position) || ((await findAddress(values)) ?? undefined);
  };

  const savePlace = async (values: PlaceFormValues, at: Coordinates | null) => {
    const { placeRepository } = getPartyServices();
    // Another phone of the person may have deleted it meanwhile; whoever saves it wants to keep it.
    const present = place && (await placeRepository.exists(place.id)) ? place : null;
    const record = toPlaceRecord({ values, known: known.current, position: at, cardId, place: present });
    if (present) await placeRepository.update(present.id, record);
    else await placeRepository.create(record);
    announce();
  };
  const save = async () => {
    if (!(await form.current?.triggerValidation())) return;
    const values = { ...defaults, ...form.current?.getValues() };
    setSaving(true);
    try {
      // A store has to lie somewhere: under the pin, where nobody can find its address.
      const at = (await locate(values)) ?? (isAddress ? null : position);
      if (!isAddress && !at) {
        setSaving(false);
        return await explainPosition();
      }
      if (isAddress && onSuccess) {
        const { level: _level, unit: _unit, ...parts } = buildAddress(values, known.current);
        const type = values.type || addressType || 'others';
        await onSuccess({ ...values, ...parts, type, position: at ?? undefined });
      } else await savePlace(values, at);
      // The button stays busy while the screen goes: a second tap would add the place again.
      leave();
    } catch (cause) {
      log.warn('A place was not saved', { placeId: place?.id }, cause);
      void showErrorToast(t('places.failed.save'));
      setSaving(false);
    }
  };
  const explainPosition = async () => {
    if (await checkLocationPermission()) return void showInfoToast(t('places.failed.noPosition'));
    await PermissionDialog.show(PermissionFeature.LOCATION, { dismissable: true });
  };
  const remove = async () => {
    const buttons = [
      { title: t('buttons.cancel'), style: 'cancel' },
      { title: t('buttons.delete'), style: 'destructive' },
    ] as const;
    const title = t('places.address.delete');
    if ((await showSystemDialog({ title, message: t('common.cannotBeUndone'), buttons })) !== 1) return;
    try {
      if (place) {
        await getPartyServices().placeRepository.delete(place.id);
        announce();
      }
      await onDelete?.();
      leave();
    } catch (cause) {
      log.warn('A place was not deleted', { placeId: place?.id }, cause);
      void showErrorToast(t('places.failed.delete'));
    }
  };
  const category = getCategoryLabel(1, placeCategory);
  const title = isAddress
    ? t(isKnown ? 'places.address.edit' : 'places.address.add')
    : t(isKnown ? 'places.actions.edit' : 'places.actions.add', { category });
  return (
    <View style={styles.screen}>
      <View {...unreachable(isCovered)} style={{ height: height * MAP_SHARE + BELOW_SHEET }}>
        <PinMapView
          ref={map}
          position={position ?? surroundings}
          offer={offer?.text ?? null}
          onTakeOffer={() => offer && write(offer.address)}
          onMove={(next) => {
            isChosenOnMap.current = true;
            setPosition(next);
            void describe(next);
          }}
        />
      </View>
      <PinnedSheet
        snapPoints={SNAP_POINTS}
        index={isKnown || isAddress ? 1 : 0}
        onChange={(index, isCovering) => {
          setCovered(isCovering);
          if (index === 0) Keyboard.dismiss();
        }}
      >
        <BottomSheetScrollView
          {...SCROLLVIEW_PROPS}
          stickyHeaderIndices={[0]}
          contentContainerStyle={{ paddingBottom: getBottomInsetPadding(bottom, spacing.xl) }}
        >
          <Header kind="sheet" title={title} onLeave={leave} />
          <PlaceEditForm
            ref={form}
            defaultValues={defaults}
            placeType={placeType}
            isEditMode={isKnown}
            placeCategory={category}
            showTypeSelector={isAddress}
            addressOrigin={position ?? surroundings}
            onValuesChange={handleValues}
            onAddressSelected={handleSuggestion}
            style={{ paddingHorizontal: spacing.xl }}
          />
          <View style={[styles.buttons, { gap: spacing.md, paddingHorizontal: spacing.xl, marginTop: spacing.lg }]}>
            <OrvikButton
              size="lg"
              title={t('buttons.save')}
              loading={isSaving ? {} : null}
              onPress={save}
              style={styles.save}
            />
            {canDelete && isKnown ? (
              <IconButton
                icon={{ name: 'trash-o', color: 'error' }}
                size="lg"
                accessibilityLabel={t('buttons.delete')}
                onPress={remove}
              />
            ) : null}
          </View>
        </BottomSheetScrollView>
      </PinnedSheet>
    </View>
  );
}

function firstAddress({ place, values }: Entry): KnownAddress | null {
  const text = values.address;
  if (!text) return null;
  const [address] = place?.addressList ?? [];
  const parts = address ?? values;
  return { text, parts, level: parts.level ?? undefined, unit: (address ? address.unit : values.unitNo) ?? undefined };
}

/** The repository has told of the record; these follow what it means. */
function announce(): void {
  emitSystemEvent(Events.SYNC_MODEL_REQUESTED, { models: 'Place' }, undefined, EMITTER);
  emitSystemEvent(Events.PROXIMITY_DATA_CHANGED, {}, undefined, EMITTER);
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  buttons: { flexDirection: 'row', alignItems: 'center' },
  save: { flex: 1 },
});
