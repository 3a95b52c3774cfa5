/** Capability services for whoever brings detectors of their own, such as another build of the app. */
import type { EventBus } from '@/core/events/bus';
import {
  createDeviceCapabilityService,
  type DeviceCapabilityDependencies,
  type DeviceCapabilityService,
} from './service';

export const DEFAULT_DEVICE_CAPABILITY_CONFIG: DeviceCapabilityDependencies = {};

export const createFullDeviceCapabilityService = (
  eventEmitter: EventBus,
  dependencies: DeviceCapabilityDependencies,
): DeviceCapabilityService => createDeviceCapabilityService(eventEmitter, dependencies);

export const createMinimalDeviceCapabilityService = (eventEmitter: EventBus): DeviceCapabilityService =>
  createDeviceCapabilityService(eventEmitter, DEFAULT_DEVICE_CAPABILITY_CONFIG);

export class DeviceCapabilityServiceFactory {
  constructor(
    private readonly eventEmitter: EventBus,
    private readonly defaultDependencies: DeviceCapabilityDependencies = {},
  ) {}

  createDeviceCapabilityService(
    eventEmitter: EventBus = this.eventEmitter,
    dependencies: DeviceCapabilityDependencies = {},
  ): DeviceCapabilityService {
    return createDeviceCapabilityService(eventEmitter, { ...this.defaultDependencies, ...dependencies });
  }
}

export const registerDeviceCapabilityService = (
  eventEmitter: EventBus,
  dependencies: DeviceCapabilityDependencies,
) => ({
  deviceCapabilityService: createDeviceCapabilityService(eventEmitter, dependencies),
  deviceCapabilityServiceFactory: new DeviceCapabilityServiceFactory(eventEmitter, dependencies),
});
