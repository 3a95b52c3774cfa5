/** A value as a person writes it, with the parts that it is made of. */
export interface FormatResult {
  readonly formattedValue: string;
  readonly originalValue?: unknown;
  /** Money: the amount as it is typed. */
  readonly input?: string;
  readonly number?: string;
  readonly iso2?: string;
  readonly countryName?: string;
  readonly countryCode?: string;
}
