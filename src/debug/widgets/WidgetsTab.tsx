/** The widgets that live, what those of each card take to come up, and the icons that they can have. */
import { useState } from 'react';
import { View } from 'react-native';
import { getCardDisplayName, getFullCardName } from '@/cards/cardNames';
import { messageOf } from '@/core/errors/caught';
import { getPartyServices } from '@/core/services';
import { clock } from '@/platform/clock';
import { OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { SearchBar } from '@/shared/ui/search/SearchBar';
import { FLEX_ROW_CENTER } from '@/shared/ui/theme/layout';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { getAvailableTemplateKeys, getWidgetTemplate, validateAllTemplates } from '@/widgets/definitions/templates';
import { WidgetHostingContextFactory } from '@/widgets/service/hostingContexts';
import { IconService } from '@/widgets/service/iconService';
import { TEMPLATE_PERFORMANCE_TARGET, WIDGET_PERFORMANCE_TARGETS } from '@/widgets/service/performance';
import { getCachedWidgetService, useWidgetService } from '@/widgets/service/useWidgetService';
import { WidgetHostingLevel } from '@/widgets/vocabulary';
import { attempt } from '../parts/acts';
import { ActionRow, DebugPage, DebugSection, EntryRow, InnerHead, KeyValueRow, Note } from '../parts/frame';
import { JSONViewer } from '../parts/JSONViewer';
import { useInnerBack } from '../parts/useInnerBack';
import { useLoaded } from '../parts/useLoaded';
import { type Measured, measureCard } from './measure';

const { CARD_REFRESH, WIDGET_CREATION } = WIDGET_PERFORMANCE_TARGETS;
const MOST_ICONS = 40;

const inTime = (milliseconds: number, target: number) => (milliseconds > target ? 'warning' : undefined);

interface OpenCard {
  readonly id: string;
  readonly name: string;
}

export function WidgetsTab() {
  const [card, setCard] = useState<OpenCard | null>(null);
  if (card) return <CardPage card={card} onClose={() => setCard(null)} />;
  return (
    <DebugPage>
      <LiveWidgets />
      <Templates />
      <Icons />
      <Cards onOpen={setCard} />
    </DebugPage>
  );
}

const readLive = () => getCachedWidgetService()?.getActiveWidgets() ?? [];

function LiveWidgets() {
  const { service } = useWidgetService();
  const [widgets = [], refresh] = useLoaded(readLive);
  if (!service) return null;
  const end = async () => {
    await Promise.all(widgets.map(({ id }) => service.destroyWidget(id)));
    await refresh();
  };
  return (
    <DebugSection defaultExpanded title="Live" badge={widgets.length}>
      {widgets.map(({ id, key, kind, label, isActive }) => (
        <KeyValueRow key={id} label={`${label} (${key})`} value={isActive ? kind : `${kind}, inactive`} />
      ))}
      <ActionRow
        actions={[
          { label: 'Refresh', run: refresh },
          { label: 'End all', run: end },
        ]}
      />
    </DebugSection>
  );
}

const readCards = async (): Promise<readonly OpenCard[]> => {
  const { cardRepository, cardMasterRepository, personService } = getPartyServices();
  const cards = await cardRepository.findByPersonId(personService.getPerson()?.id ?? '');
  const named = cards.map(async (card) => {
    const master = await cardMasterRepository.findById(card.masterId);
    return { id: card.id, name: master ? getFullCardName(getCardDisplayName(card, master), master) : card.id };
  });
  return Promise.all(named);
};

function Cards({ onOpen }: { readonly onOpen: (card: OpenCard) => void }) {
  const [cards = []] = useLoaded(readCards);
  return (
    <DebugSection defaultExpanded title="Cards" badge={cards.length}>
      {cards.map((card) => (
        <EntryRow key={card.id} onPress={() => onOpen(card)}>
          <OrvikText>{card.name}</OrvikText>
        </EntryRow>
      ))}
    </DebugSection>
  );
}

const readHosting = async (cardId: string) => {
  const { cardRepository } = getPartyServices();
  const card = await cardRepository.findById(cardId);
  const factory = new WidgetHostingContextFactory(cardRepository);
  const scopes = { app: undefined, merchant: card?.masterId, card: cardId };
  return Promise.all(
    Object.values(WidgetHostingLevel).map((level) => factory.createContext(level, card?.personId ?? '', scopes[level])),
  );
};

function CardPage({ card, onClose }: { readonly card: OpenCard; readonly onClose: () => void }) {
  const [measured, setMeasured] = useState<Measured>();
  const [load] = useState(() => () => readHosting(card.id));
  const [contexts = []] = useLoaded(load);
  useInnerBack(true, onClose);
  const measure = () => attempt(async () => setMeasured(await measureCard(card.id)), 'Error', messageOf);
  const definitions = getPartyServices()
    .widgetService.registry.getAll()
    .filter(({ id }) => id.startsWith(`${card.id}:`));
  return (
    <DebugPage>
      <InnerHead title={card.name} backLabel="All cards" onClose={onClose} />
      <ActionRow actions={[{ label: 'Build the widgets', run: measure }]} />
      {measured ? (
        <DebugSection defaultExpanded title="Widgets" badge={`${measured.total} of ${CARD_REFRESH} ms`}>
          {measured.timings.map(({ key, kind, milliseconds, isBuilt }) => (
            <KeyValueRow
              key={key}
              label={isBuilt ? `${key} (${kind})` : `${key} (${kind}), not shown`}
              value={`${milliseconds} ms`}
              valueColor={inTime(milliseconds, WIDGET_CREATION)}
            />
          ))}
        </DebugSection>
      ) : null}
      {definitions.map((definition) => (
        <JSONViewer key={definition.id} title={definition.key} data={definition} />
      ))}
      {contexts.map((context) => (
        <JSONViewer key={context.level} title={`Hosted by ${context.level}`} data={context} />
      ))}
    </DebugPage>
  );
}

const readTemplates = () => {
  const startedAt = clock.monotonic();
  const templates = getAvailableTemplateKeys().map((kind) => getWidgetTemplate(kind, kind));
  return { templates, milliseconds: Math.round(clock.monotonic() - startedAt), ...validateAllTemplates() };
};

function Templates() {
  const [found] = useLoaded(readTemplates);
  if (!found) return null;
  const { templates, milliseconds, errors } = found;
  return (
    <DebugSection title="Templates" badge={errors.length > 0 ? `${errors.length} with errors` : templates.length}>
      {errors.map((error) => (
        <Note key={error} color="error" text={error} />
      ))}
      <KeyValueRow
        label="All of them"
        value={`${milliseconds} ms`}
        valueColor={inTime(milliseconds, TEMPLATE_PERFORMANCE_TARGET)}
      />
      <JSONViewer title="What they say" data={templates} />
    </DebugSection>
  );
}

function Icons() {
  const { spacing } = useTheme();
  const [service] = useState(() => new IconService());
  const [typed, setTyped] = useState('');
  const icons = typed.trim() ? service.searchIcons(typed.trim()) : [];
  return (
    <DebugSection title="Icons" badge={icons.length > 0 ? icons.length : undefined}>
      <SearchBar value={typed} onChangeText={setTyped} placeholder="Search icons by name..." />
      {icons.slice(0, MOST_ICONS).map(({ name, type, category }) => (
        <View key={`${type} ${name}`} style={[FLEX_ROW_CENTER, { gap: spacing.md }]}>
          <OrvikIcon name={name} type={type} size="title1" />
          <View style={{ flex: 1 }}>
            <KeyValueRow label={name} value={`${type}, ${category}`} />
          </View>
        </View>
      ))}
      {icons.length > MOST_ICONS ? <Note text={`${icons.length - MOST_ICONS} more`} /> : null}
    </DebugSection>
  );
}
