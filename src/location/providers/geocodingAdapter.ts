/** Puts a geocoder into the remote registry: its failures become answers, so that the next one can be asked. */
import { messageOr } from '@/core/errors/caught';
import type { BaseGeocodingProvider } from '../geocoding/services/base';
import type {
  AddressSuggestion,
  AutocompleteOptions,
  ETAOptions,
  ETAResult,
  GeocodingOptions,
  GeocodingResult,
  PlaceDetails,
  PlaceDetailsMetadata,
} from '../geocoding/types';
import type { Position } from '../types';
import type { ProviderRequest } from './http';
import { BaseRemoteProvider, type RemoteProviderCapabilities } from './remoteProvider';
import type { ProviderUtilities } from './utilities';

export interface GeocodingRequest {
  type: 'geocode' | 'reverse' | 'autocomplete' | 'placeDetails';
  position?: Position;
  address?: string;
  options?: GeocodingOptions;
  query?: string;
  sessionToken?: string;
  autocompleteOptions?: AutocompleteOptions;
  placeId?: string;
  metadata?: PlaceDetailsMetadata;
}

/** Has one member, which depends on the type of the request. */
export interface GeocodingAnswer {
  result?: GeocodingResult;
  positions?: Position[];
  suggestions?: AddressSuggestion[];
  address?: PlaceDetails;
}

export interface GeocodingResponse extends GeocodingAnswer {
  success: boolean;
  error?: string;
  /** What lies below the error, and says whether it was the network. */
  cause?: unknown;
}

interface Operation {
  /** As it is counted. */
  name: string;
  warning: string;
  run(request: GeocodingRequest): Promise<GeocodingAnswer>;
}

export class GeocodingRemoteAdapter extends BaseRemoteProvider<GeocodingRequest, unknown> {
  constructor(
    private readonly geocoder: BaseGeocodingProvider,
    sharedUtilities: ProviderUtilities,
  ) {
    const { name, apiKey, baseUrl } = geocoder;
    super(name, { timeout: 5000, maxRetries: 3, apiKey, baseUrl, environment: 'production' }, sharedUtilities);
  }

  /** Fails only for a type that does not exist. */
  async processGeocodingRequest(request: GeocodingRequest): Promise<GeocodingResponse> {
    const operation: Operation | undefined = this.operations[request.type];
    if (!operation) throw this.createError(`Invalid request type: ${request.type}`);
    try {
      return { success: true, ...(await this.measure(operation.name, () => operation.run(request))) };
    } catch (cause) {
      this.log.warn(operation.warning, { type: request.type }, cause);
      return { success: false, error: messageOr(cause), cause };
    }
  }

  async isAvailable(): Promise<boolean> {
    try {
      return await this.geocoder.isAvailable();
    } catch (cause) {
      this.log.warn('Geocoding provider availability check failed', {}, cause);
      return false;
    }
  }

  async getCapabilities(): Promise<RemoteProviderCapabilities> {
    return { ...this.geocoder.getCapabilities() };
  }

  supportsETA(): boolean {
    return this.geocoder.supportsETA();
  }

  async calculateETA(destination: Position, options?: ETAOptions): Promise<ETAResult | null> {
    if (!this.supportsETA()) return null;
    try {
      return await this.geocoder.calculateETA(destination, options);
    } catch (cause) {
      this.log.warn('ETA calculation failed', {}, cause);
      return null;
    }
  }

  getGeocodingProvider(): BaseGeocodingProvider {
    return this.geocoder;
  }

  /** Geocoders send their own requests: these two only complete the base. */
  protected buildRequest(data: GeocodingRequest): ProviderRequest {
    return { url: 'internal://geocoding', method: 'POST', data };
  }

  protected parseResponse(data: unknown): unknown {
    return data;
  }

  private readonly operations: Readonly<Record<GeocodingRequest['type'], Operation>> = {
    geocode: {
      name: 'geocoding_geocode',
      warning: 'Geocoding request failed',
      run: async ({ position, options }) => {
        if (!position) throw this.createError('Position is required for geocoding requests');
        return { result: await this.geocoder.geocodePosition(position, options) };
      },
    },
    reverse: {
      name: 'geocoding_reverse',
      warning: 'Geocoding request failed',
      run: async ({ address, options }) => {
        if (!address) throw this.createError('Address is required for reverse geocoding requests');
        return { positions: await this.geocoder.reverseGeocode(address, options) };
      },
    },
    autocomplete: {
      name: 'geocoding_autocomplete',
      warning: 'Autocomplete request failed',
      run: async ({ query, sessionToken, autocompleteOptions }) => {
        if (!query?.trim()) throw this.createError('Query string is required for autocomplete requests');
        const options = { ...autocompleteOptions, ...(sessionToken && { sessionToken }) };
        return { suggestions: await this.geocoder.autocomplete(query, options) };
      },
    },
    placeDetails: {
      name: 'geocoding_place_details',
      warning: 'Place details request failed',
      run: async ({ placeId, sessionToken, metadata }) => {
        if (!placeId) throw this.createError('Place ID is required for place details requests');
        return { address: await this.geocoder.getPlaceDetails(placeId, sessionToken, metadata) };
      },
    },
  };
}
