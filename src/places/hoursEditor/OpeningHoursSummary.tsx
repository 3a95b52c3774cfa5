/** All opening hours of a place: the week in groups of days that are alike, then the special days. One card is open at most. */
import { type ReactNode, useState } from 'react';
import { View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import type { PlaceOpeningHoursPeriod, PlaceOpeningHoursSpecific } from '@/data/records/places/place';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { SpecialDayCard, WeeklyHoursCard } from './HoursCard';
import { groupPeriodsBySchedule, saveSpecial, saveWeekly } from './schedule';

const NEW_WEEKLY = 'new-weekly';
const NEW_SPECIAL = 'new-special';

interface OpeningHoursSummaryProps {
  readonly periods: readonly PlaceOpeningHoursPeriod[];
  readonly specific: readonly PlaceOpeningHoursSpecific[];
  readonly onPeriodsChange: (periods: PlaceOpeningHoursPeriod[]) => void;
  readonly onSpecificChange: (specific: PlaceOpeningHoursSpecific[]) => void;
  readonly onEditingChange: (isEditing: boolean) => void;
  /** A card has come up at the end of all. */
  readonly onAddAtEnd: () => void;
}

export function OpeningHoursSummary({
  periods,
  specific,
  onPeriodsChange,
  onSpecificChange,
  onEditingChange,
  onAddAtEnd,
}: OpeningHoursSummaryProps) {
  const { t } = useTranslation();
  const [openCard, setOpenCard] = useState<string | null>(null);
  const edit = (card: string | null) => {
    setOpenCard(card);
    onEditingChange(card !== null);
  };
  const stateOf = (card: string) => ({
    isOpen: openCard === card,
    isDisabled: openCard !== null && openCard !== card,
    onOpen: () => edit(card),
    onCancel: () => edit(null),
  });
  return (
    <>
      <Section
        title={t('places.openingHours.weeklyHours')}
        addTitle={t('places.openingHours.addWeeklyHours')}
        isDisabled={openCard !== null}
        onAdd={() => edit(NEW_WEEKLY)}
      >
        {groupPeriodsBySchedule(periods).map((group) => {
          const card = `weekly-${group.days.join('-')}`;
          return (
            <WeeklyHoursCard
              key={card}
              {...stateOf(card)}
              group={group}
              onSave={(next) => {
                onPeriodsChange(saveWeekly(periods, group.days, next));
                edit(null);
              }}
              onDelete={
                group.schedule.length > 0
                  ? () => onPeriodsChange(saveWeekly(periods, group.days, { days: [], schedule: [] }))
                  : undefined
              }
            />
          );
        })}
        {openCard === NEW_WEEKLY ? (
          <WeeklyHoursCard
            {...stateOf(NEW_WEEKLY)}
            group={null}
            onSave={(next) => {
              onPeriodsChange(saveWeekly(periods, [], next));
              edit(null);
            }}
          />
        ) : null}
      </Section>
      <Section
        title={t('places.openingHours.specialDays')}
        addTitle={t('places.openingHours.addSpecialDay')}
        isDisabled={openCard !== null}
        onAdd={() => {
          edit(NEW_SPECIAL);
          onAddAtEnd();
        }}
      >
        {specific.map((entry) => {
          const { year, month, day } = entry.date;
          const card = `special-${year}-${month}-${day}`;
          return (
            <SpecialDayCard
              key={card}
              {...stateOf(card)}
              entry={entry}
              onSave={(date, schedule) => {
                onSpecificChange(saveSpecial(specific, entry, date, schedule));
                edit(null);
              }}
              onDelete={() => onSpecificChange(specific.filter((other) => other !== entry))}
            />
          );
        })}
        {openCard === NEW_SPECIAL ? (
          <SpecialDayCard
            {...stateOf(NEW_SPECIAL)}
            entry={null}
            onSave={(date, schedule) => {
              onSpecificChange(saveSpecial(specific, undefined, date, schedule));
              edit(null);
            }}
          />
        ) : null}
      </Section>
    </>
  );
}

interface SectionProps {
  readonly title: string;
  readonly addTitle: string;
  readonly isDisabled: boolean;
  readonly onAdd: () => void;
  readonly children: ReactNode;
}

function Section({ title, addTitle, isDisabled, onAdd, children }: SectionProps) {
  const { spacing } = useTheme();
  return (
    <View style={{ gap: spacing.md }}>
      <OrvikText size="title2" weight="bold" accessibilityRole="header">
        {title}
      </OrvikText>
      {children}
      <OrvikButton
        variant="clear"
        icon={{ name: 'add_circle', type: 'material' }}
        title={addTitle}
        disabled={isDisabled}
        onPress={onAdd}
        style={{ alignSelf: 'flex-start', paddingHorizontal: 0 }}
      />
    </View>
  );
}
