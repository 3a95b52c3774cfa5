/** A widget as its card shows it: what defines it, and where it stands. */
import type { TextStyle, ViewStyle } from 'react-native';
import type { PlainObject } from '@/core/util/objects';
import type { Card } from '@/data/records/cards/card';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import type { Person } from '@/data/records/person/person';
import type { Place } from '@/data/records/places/place';
import type { Spot } from '@/location/spots/types';
import type { FontSizeKey } from '@/shared/ui/theme/tokens';
import type { WidgetKind } from './vocabulary';

export interface WidgetIconProps {
  readonly name?: string;
  /** "material"; anything else is the app's own font. */
  readonly type?: string;
  readonly color?: string;
  readonly size?: number | FontSizeKey;
  /** Dotted path to the widget's value in what it reads it from. */
  readonly widgetDataKey?: string;
  /** Of the box around the glyph. */
  readonly containerStyle?: ViewStyle;
  /** Of the glyph or the figure itself. */
  readonly iconStyle?: TextStyle;
  /** With the phone's text size, up to so many times; else they are as large as their circle. */
  readonly allowFontScaling?: boolean;
  readonly maxFontSizeMultiplier?: number;
}

export interface WidgetIcon {
  /** A WidgetIconStyle, as far as this version knows it. */
  readonly style?: string;
  readonly url?: string;
  readonly props: WidgetIconProps;
}

interface WidgetRequirements {
  readonly network: boolean;
  /** Features of the phone, asked for at the first tap. */
  readonly permissions: readonly string[];
  /** A card of one of these programs must be in the wallet. */
  readonly cardMasterIds: readonly string[];
  /** The card's credential must name the widget. */
  readonly acl: boolean;
  readonly activeMembership: boolean;
  /** True: only while checked in; false: only while not. */
  readonly checkIn?: boolean;
  readonly clockIn?: boolean;
}

/** What the card master, the card and this app's own templates say together. */
export interface WidgetDefinition {
  /** Names the card, too: cards of one program share the widgets of their card master. */
  readonly id: string;
  readonly kind: WidgetKind;
  /** The widget's name on its card. */
  readonly key: string;
  /** A text, or the key of one. */
  readonly label?: string;
  readonly name?: string;
  readonly globalize?: PlainObject;
  /** 0 and above stand in the grid, those below in the toolbar. */
  readonly order: number;
  readonly visible: boolean;
  readonly startTime?: Date;
  readonly endTime?: Date;
  /** Steps of the card's flow at which the widget shows; none: once it is done. */
  readonly steps: readonly string[];
  readonly regions: readonly string[];
  readonly minAppVersion?: string;
  readonly maxAppVersion?: string;
  readonly icon?: WidgetIcon;
  readonly duoIcon?: WidgetIcon;
  readonly param: PlainObject;
  readonly applet?: PlainObject;
  /** How a page opens whose parameters say nothing of that. */
  readonly config?: PlainObject;
  /** A condition on the widget's context. */
  readonly show?: unknown;
  readonly requires: WidgetRequirements;
}

/** What widgets of one card may know of each other. */
interface SiblingWidget {
  readonly key: string;
  readonly label: string;
  readonly visible: boolean;
  readonly param: PlainObject;
}

/** Copies of the records around a widget: they stay as they are while it uses them. */
export interface WidgetContext {
  readonly cardId: string;
  readonly personId: string;
  readonly person?: Person;
  readonly card: Card;
  readonly cardMaster: CardMaster;
  /** Where the person is checked in with the card. */
  readonly spot?: Spot;
  /** Where the person works just now. */
  readonly shift?: Spot;
  /** The place of the spot, or else of the shift. */
  readonly place?: Place;
  /** Keys of the widgets that the card's credential grants. */
  readonly acl: readonly string[];
  /** Of the brand's texts; the person's own without it. */
  readonly language?: string;
  /** The first of a kind that is on the card now. */
  readonly getSiblingWidget?: (kind: WidgetKind) => SiblingWidget | undefined;
}

export interface WidgetBadge {
  /** 0 is a mark without a number. */
  readonly unread?: number | null;
  readonly valid?: number | null;
  /** Those that are done with. */
  readonly total?: number | null;
}
