export interface LocaleFacts {
  /** Preferred languages as tags ("zh-Hant-HK"), most wanted first. */
  languageTags(): string[];
  /** Region of the device, two capital letters. */
  country(): string;
  currencies(): string[];
  timeZone(): string;
  usesMetricSystem(): boolean;
  uses24HourClock(): boolean;
  calendar(): string;
  numberFormat(): { decimalSeparator: string; groupingSeparator: string };
}
