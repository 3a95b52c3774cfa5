import { listTexts } from '@/core/i18n/translate';
import { useTranslation } from '@/core/i18n/useTranslation';
import { formatCurrencyDisplay } from '@/core/money/money';
import { getText, getValue, objectsIn } from '@/core/util/objects';
import { Divider } from '@/shared/ui/controls/Divider';
import { SwipeableRow } from '@/shared/ui/lists/SwipeableRow';
import { showErrorDialog } from '@/shared/ui/overlays/showErrorDialog';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { BagAddon } from '../../bagRecord';
import { askByForm, isForm, localized, REMOVED } from '../FormSheet';
import { SectionRow } from '../SectionRow';
import { buildAddon, buildAddonDefaults, enrichAddonForm, noteOf } from './addon';
import type { SectionProps } from './section';

const GIFT = { name: 'gift' } as const;

/** A cup that comes back, wrapping, a card: for the whole bag, below its lines. */
export function AddonSection({ bag, bags, cardId, refresh, disabled }: SectionProps) {
  const { t, locale } = useTranslation();
  const { spacing } = useTheme();
  const rules = bag.policy?.addon;
  const offered = objectsIn(getValue(rules, 'items'));
  const form = getValue(rules, 'form');
  if (offered.length === 0 || !isForm(form)) return null;

  const title = getText(rules, 'title') ?? t('bag.gift.options');
  const formatPrice = (price: number) => formatCurrencyDisplay(price, bag.currency, locale);
  const set = async (addon: BagAddon | null) => {
    try {
      await bags.setAddon(cardId, bag.name, addon);
      await refresh();
    } catch (cause) {
      void showErrorDialog({ message: t('err.unknown_generic'), buttons: 'ok' });
      throw cause;
    }
  };
  const choose = async () => {
    const definition = localized(form);
    const answer = await askByForm(enrichAddonForm(definition, offered, formatPrice), {
      title,
      submitText: t('buttons.confirm'),
      defaultValues: buildAddonDefaults(bag.addon, definition),
      canRemove: bag.addon !== undefined,
    });
    if (!answer) return;
    const addon = answer === REMOVED ? null : buildAddon(answer, definition, offered, bag.items.length);
    if (addon || bag.addon) await set(addon).catch(() => undefined);
  };
  const { addon } = bag;
  return (
    <>
      <Divider color="tertiary" style={{ marginHorizontal: spacing.md }} />
      {addon ? (
        <SwipeableRow name={title} onDelete={() => set(null)} enabled={!disabled}>
          <SectionRow
            icon={GIFT}
            title={title}
            lines={[listTexts(...addon.items.map((item) => item.title))]}
            note={addon.items.map(noteOf).find(Boolean)}
            value={formatPrice(addon.price)}
            disabled={disabled}
            onPress={choose}
          />
        </SwipeableRow>
      ) : (
        <SectionRow title={title} disabled={disabled} onPress={choose} />
      )}
    </>
  );
}
