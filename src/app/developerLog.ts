/** Shows the developer in the console what the components log. A released app prints nothing. */
import { setLogOutput } from '@/core/log/logger';

if (__DEV__) {
  setLogOutput((level, service, message, context, error) => {
    const details = [context, error].filter((detail) => detail !== undefined);
    // biome-ignore lint/suspicious/noConsole: the one way from the loggers to the console
    console[level](`[${service}] ${message}`, ...details);
  });
}
