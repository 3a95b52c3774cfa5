/** What every geocoder answers, whatever its service calls it, and what it may be asked with. */
import type { PlainObject } from '@/core/util/objects';
import type { Position, TransportMode } from '../types';

export interface GeocodedAddress {
  /** The service's own one-line form. */
  formatted?: string;
  /** Of a shop, a building, a sight. */
  placeName?: string;
  street?: string;
  house?: string;
  city?: string;
  district?: string;
  /** None where it would only repeat the country or the city. */
  state?: string;
  subRegion?: string;
  /** Two letters. */
  country?: string;
  postCode?: string;
}

export interface PlaceDetails extends GeocodedAddress {
  position?: Position;
}

export interface GeocodingResult {
  address: GeocodedAddress;
  position: Position;
  /** Id of the geocoder that answered. */
  provider: string;
  /** From 0 to 1. */
  confidence: number;
  timestamp: number;
}

export interface StructuredFormatting {
  mainText: string;
  secondaryText?: string;
  mainTextMatchedSubstrings?: ReadonlyArray<{ offset: number; length: number }>;
}

export interface AddressSuggestion {
  /** The service's id of the place, which its details are asked with. */
  id: string;
  description: string;
  provider: string;
  structuredFormatting?: StructuredFormatting;
  countryCode?: string;
  /** Metres. */
  distance?: number;
  /** What the same geocoder wants back when it is asked for the details. */
  metadata?: PlainObject;
}

export interface ETAResult {
  destination: Position;
  mode: TransportMode;
  /** Seconds. */
  duration: number;
  /** Metres. */
  distance: number;
  timestamp: number;
  /** The service knows no way and has guessed: worth showing, but not keeping. */
  isEstimate?: boolean;
}

interface RequestOptions {
  language?: string;
  /** Milliseconds for each try. */
  timeout?: number;
}

export interface GeocodingOptions extends RequestOptions {
  countryCode?: string;
  maxResults?: number;
}

export interface AutocompleteOptions extends RequestOptions {
  /** Two letters each; the first one also chooses who is asked. */
  countries?: readonly string[];
  origin?: Position;
  /** Metres around the origin. */
  radius?: number;
  maxResults?: number;
  sessionToken?: string;
  zones?: readonly string[];
}

export interface ETAOptions extends RequestOptions {
  mode?: TransportMode;
  currentPosition?: Position;
  avoidTolls?: boolean;
  avoidHighways?: boolean;
}

/** The metadata of the chosen suggestion, and where it came from. */
export interface PlaceDetailsMetadata extends PlainObject {
  originProvider?: string;
  origin?: Position;
  language?: string;
}

export interface GeocoderConfig {
  apiKey?: string;
  baseUrl?: string;
  /** Milliseconds for each try. */
  timeout?: number;
  /** How often a request is tried, the first time counted. */
  maxRetries?: number;
}
