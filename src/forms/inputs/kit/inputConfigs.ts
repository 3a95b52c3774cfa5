/**
 * The settings of each kind of input, as form definitions carry them: one block a kind.
 *
 * Texts named `label`, `title` or `…Text` are labels: plain text, or "i18n:" and a key.
 */
import type { CurrencyConfig } from '@/core/money/money';
import type { PlainObject } from '@/core/util/objects';
import type { IconButtonProps } from '@/shared/ui/buttons/IconButton';
import type { IconDescription } from '@/shared/ui/primitives/OrvikIcon';
import type { ColorName } from '@/shared/ui/theme/roles';
import type { FormatResult } from './formatResult';

export type OptionValue = string | number | boolean | PlainObject;

/** One choice of an option list. */
export interface InputOption {
  readonly value?: OptionValue;
  readonly label?: string;
  readonly sublabel?: string;
  readonly tip?: string;
  readonly tag?: string;
  readonly tagVariant?: 'error' | 'warning';
  readonly image?: unknown;
  readonly icon?: IconDescription;
  readonly disabled?: boolean;
  /** Shown dimmed. */
  readonly unavailable?: boolean;
}

export type OptionsDirection = 'vertical' | 'horizontal' | 'carousel';

/** Where an option shows that it is chosen, or how often; on a picture's corner only where there is one. */
export type IndicatorPosition =
  'left' | 'right' | 'leftCorner' | 'rightCorner' | 'imageLeftCorner' | 'imageRightCorner' | 'none';

interface OptionsConfig {
  readonly options?: readonly InputOption[];
  readonly variant?: 'default' | 'chip' | 'segment' | (string & {});
  readonly direction?: OptionsDirection;
  readonly color?: ColorName;
  readonly indicatorPosition?: 'left' | 'right';
  readonly indicatorType?: 'checkbox' | 'radio' | 'circleCheck';
}

interface SliderConfig {
  readonly options?: readonly InputOption[];
  readonly thumbTintColor?: string;
  readonly minimumTrackTintColor?: string;
  readonly maximumTrackTintColor?: string;
}

export interface SwitchConfig {
  readonly label?: string;
  readonly labelPosition?: 'left' | 'right';
  readonly labelClickable?: boolean;
}

/** A placeholder `{{key}}` of a label that is pressed like a link. */
export interface LabelLink {
  readonly key: string;
  readonly text: string;
  readonly color?: ColorName;
  readonly variant?: 'normal' | 'bold' | 'underline' | 'boldUnderline';
  readonly url?: string;
}

interface CheckboxConfig extends SwitchConfig {
  readonly url?: string;
  readonly labelLinks?: readonly LabelLink[];
}

interface ToggleConfig {
  readonly label?: string;
  readonly labelClickable?: boolean;
  readonly toggles?: ReadonlyArray<{
    readonly value: unknown;
    readonly label?: string;
    readonly icon?: IconDescription;
  }>;
  /** Named like the field. */
  readonly toggleButton?: Omit<IconButtonProps, 'accessibilityLabel'>;
}

interface AgreementConfig {
  readonly displayMode?: 'inline' | 'checkbox';
  readonly label?: string;
  readonly labelPosition?: 'left' | 'right';
  readonly url?: string;
  readonly urlLink?: { readonly key: string; readonly text: string };
  readonly agreeText?: string;
  readonly cancelText?: string;
  readonly showShare?: boolean;
  readonly showOpenInBrowser?: boolean;
  readonly mustRead?: boolean;
  readonly autoSubmitOnAgree?: boolean;
}

type Moment = string | number | Date;

export interface DateTimeConfig {
  readonly displayMode?: 'wheel' | 'calendar';
  readonly min?: Moment | null;
  readonly max?: Moment | null;
  /** Minutes between two times of the wheel. */
  readonly timeInterval?: number;
  /** Stores a chosen day as its first or last moment here. */
  readonly timeStamp?: 'start' | 'end';
  readonly displayFormat?: string;
}

interface SlotConfig {
  readonly availability?: unknown;
  readonly config?: { readonly slotDuration?: number; readonly leadTime?: number; readonly earliest?: unknown };
  readonly disabled?: unknown;
  readonly view?: 'dateTime' | 'date' | 'time';
  readonly showTimeRange?: boolean;
  readonly maxDays?: number;
  readonly initialDate?: Moment;
}

interface StepperLook {
  readonly stepSize?: number;
  readonly textPosition?: 'center' | 'left' | 'right' | 'none';
  readonly minusIcon?: IconDescription;
  readonly plusIcon?: IconDescription;
}
interface StepperConfig extends StepperLook {}

export interface QuantityOption extends InputOption {
  readonly name?: string;
  readonly maxQuantity?: number;
}

interface QuantityListConfig {
  readonly options?: readonly QuantityOption[];
  readonly direction?: OptionsDirection;
  readonly optionLayout?: 'auto' | 'vertical' | 'horizontal';
  /** "option" shows how many there are on the option itself, anything else between the buttons. */
  readonly quantityDisplay?: 'option' | (string & {});
  readonly quantityPosition?: IndicatorPosition;
  readonly stepperConfig?: StepperLook;
  readonly maxPerOption?: number;
  readonly color?: ColorName;
}

/** The form behind one option, and the product data that it was made from. */
interface NestedForm {
  readonly fields?: ReadonlyArray<ConfigField & PlainObject>;
  readonly source?: unknown;
}

export interface DynamicOption extends QuantityOption {
  readonly nested?: NestedForm;
  readonly price?: unknown;
}

export interface NestedRequest {
  readonly sku: OptionValue | undefined;
  readonly title: string;
  readonly imageUrl?: unknown;
  readonly nested?: NestedForm;
  readonly existingConfig?: PlainObject;
  readonly isEditMode?: boolean;
  /** Absent means exactly one. */
  readonly multiInstanceConfig?: { readonly min: number; readonly max?: number; readonly default?: number };
}

export interface DynamicListConfig {
  readonly options?: readonly DynamicOption[];
  readonly direction?: OptionsDirection;
  readonly optionLayout?: 'auto' | 'vertical' | 'horizontal';
  readonly autoOpenFirst?: boolean;
  readonly fullWidthSingle?: boolean;
  readonly unique?: boolean;
  readonly maxPerOption?: number;
  /** Null when the person gave up. */
  readonly onConfigureNested?: (
    request: NestedRequest,
  ) => Promise<ReadonlyArray<{ readonly id?: string; readonly formValues: PlainObject }> | null>;
  readonly recoveryInstances?: readonly unknown[];
}

/** A field of the form behind an option, as far as its values are put into words. */
export interface ConfigField {
  readonly key?: string;
  readonly inputConfigs?: InputConfigs;
}

/** One part of a list. It holds what its `values` name, or what no other section takes. */
export interface ListSection {
  /** In lists whose sections have neither `values` nor `rest`: the field value of its items. */
  readonly key: string;
  readonly title?: string;
  /** In the order in which their items stand. */
  readonly values?: readonly unknown[];
  readonly rest?: boolean;
}

export interface ListGrouping {
  /** A dotted path into each item. */
  readonly field: string;
  readonly sections: readonly ListSection[];
}

export interface SelectConfig {
  /** The name of a registered source, for whatever is not said here. */
  readonly dataSource?: string | null;
  readonly data?: readonly PlainObject[] | null;
  readonly itemMapping?: Readonly<
    Partial<Record<'label' | 'sublabel' | 'value' | 'emoji' | 'icon' | 'image', string>>
  > | null;
  /** `path` names the member that holds an item's value. */
  readonly valueMapping?: { readonly path?: string } | null;
  readonly inputMapping?: { readonly path?: string; readonly formatter?: (item: PlainObject) => string } | null;
  readonly mode?: 'auto' | 'picker' | 'list' | 'nativeList' | (string & {});
  readonly threshold?: number;
  readonly grouping?: ListGrouping | null;
  readonly searchKeys?: readonly string[] | null;
  /** Values of the items that a text finds, best first. */
  readonly searchFunction?: ((query: string) => readonly unknown[]) | null;
  readonly searchPlacement?: 'top' | 'bottom';
  readonly modalTitle?: string | null;
  readonly emptyDataMessage?: string | null;
  readonly noMatchMessage?: string | null;
  readonly showSelectIcon?: boolean;
}

export interface PhoneConfig {
  readonly initialCountry?: string;
  readonly separateDialCode?: boolean;
  readonly onlyCountries?: readonly string[];
  readonly excludeCountries?: readonly string[];
  readonly countryOrder?: readonly string[] | null;
  readonly formatAsYouType?: boolean;
  readonly nationalMode?: boolean;
  readonly validationNumberTypes?: readonly string[];
  readonly placeholderNumberType?: string;
  readonly preferredCountries?: readonly string[];
  readonly countrySelectorMode?: string;
  readonly showFlag?: boolean;
  readonly showSelectIcon?: boolean;
}

/** The screen or the scanner that an extended input gets its value from. */
interface ExtendedSource {
  readonly type: 'navigation' | 'scanner' | (string & {});
  readonly config?: PlainObject & {
    readonly screen?: string;
    readonly params?: PlainObject;
    readonly getParams?: (value: unknown) => PlainObject;
    /** Answers false when the source must stay closed. */
    readonly beforeNavigate?: () => Promise<boolean>;
  };
}

export interface ExtendedConfig {
  readonly source?: ExtendedSource;
  /** What opens the source: the whole field, or the addon before or after the text. */
  readonly interactionMode?: 'input' | 'prefix' | 'suffix';
  /** From the value to the text, and back. */
  readonly inputMapping?: {
    readonly formatter?: (value: unknown) => string | FormatResult | null | undefined;
    readonly path?: string;
    readonly handler?: (text: string, value: unknown) => unknown;
  };
  /** From the source's result to the value. */
  readonly valueMapping?: {
    readonly mappings?: Readonly<Record<string, string>>;
    readonly path?: string;
    readonly transformer?: (result: unknown) => unknown;
    /** What the opened screen is given as its value. */
    readonly outbound?: (value: unknown) => unknown;
  };
}

/** What a brand says of the numbers on its cards. */
export interface CardNumberConfig {
  readonly barcodeTypes?: readonly string[];
  readonly numberFormats?: readonly string[];
  readonly barcodePatterns?: readonly string[];
  readonly numberPatterns?: readonly string[];
}

interface BarcodeInputConfig {
  readonly barcodeTypes?: readonly string[];
}

/** `onlyIfEmpty` leaves what the person typed, `keepOnManualEdit` what the address once filled. */
export interface AddressFieldMapping {
  readonly field: string;
  readonly onlyIfEmpty?: boolean;
  readonly keepOnManualEdit?: boolean;
  readonly transform?: string;
}

export interface AddressConfig {
  readonly countries?: readonly string[];
  readonly language?: string;
  readonly maxResults?: number;
  readonly radius?: number;
  readonly origin?: unknown;
  readonly displayFormat?: 'local' | 'short' | 'international' | 'streetCity' | 'streetUnit';
  readonly fieldMappings?: Readonly<Record<string, string | AddressFieldMapping>>;
  readonly onAddressSelected?: (address: PlainObject) => void;
}

export interface InputConfigs {
  readonly currencyConfig?: CurrencyConfig;
  readonly stepperConfig?: StepperConfig;
  readonly quantityListConfig?: QuantityListConfig;
  readonly dynamicListConfig?: DynamicListConfig;
  readonly optionsConfig?: OptionsConfig;
  readonly sliderConfig?: SliderConfig;
  readonly switchConfig?: SwitchConfig;
  readonly checkboxConfig?: CheckboxConfig;
  readonly toggleConfig?: ToggleConfig;
  readonly agreementConfig?: AgreementConfig;
  readonly dateTimeConfig?: DateTimeConfig;
  readonly slotConfig?: SlotConfig;
  readonly selectConfig?: SelectConfig;
  readonly phoneConfig?: PhoneConfig;
  readonly extendedConfig?: ExtendedConfig;
  readonly cardNumberConfig?: CardNumberConfig;
  readonly barcodeInputConfig?: BarcodeInputConfig;
  readonly addressConfig?: AddressConfig;
}
