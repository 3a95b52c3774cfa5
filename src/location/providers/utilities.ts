/** What every remote provider gets: error conversion, checks of its configuration, counts and an HTTP client. */
import { OS } from '@/core/device/deviceFacts';
import type { EventBus } from '@/core/events/bus';
import { ConfigValidator, ErrorHandler } from './errors';
import { HttpClient } from './http';
import { Monitoring } from './monitoring';

export class ProviderUtilities {
  readonly errorHandler = new ErrorHandler();
  readonly configValidator = new ConfigValidator();
  readonly monitoring = new Monitoring();
  readonly httpClient = new HttpClient();

  constructor(readonly eventEmitter: EventBus) {}

  async initialize(): Promise<void> {
    await this.monitoring.initialize();
    await this.httpClient.initialize();
  }

  async dispose(): Promise<void> {
    await this.monitoring.dispose();
    await this.httpClient.dispose();
  }

  getSystemHealth() {
    const httpClient = this.httpClient.getHealthStatus();
    const monitoring = this.monitoring.getHealthStatus();
    const overallStatus = httpClient.isHealthy && monitoring.isHealthy ? 'healthy' : 'degraded';
    return { timestamp: Date.now(), httpClient, monitoring, platform: OS, overallStatus } as const;
  }
}
