import { getText } from '@/core/util/objects';
import type { TranslationTable } from './tables/shape';

/** Translates by plain look-up in one table, while the translation library is not set up yet. */
export class BootTranslator {
  constructor(private readonly table: TranslationTable) {}

  t(key: string, params?: Record<string, unknown>): string {
    return this.interpolate(this.get(key), params);
  }

  /** A key without a text stands for itself. */
  get(key: string): string {
    return getText(this.table, key) ?? key;
  }

  interpolate(text: string, params?: Record<string, unknown>): string {
    if (!params) return text;
    return text.replace(/\{\{(\w+)\}\}/g, (placeholder, name: string) => String(params[name] ?? placeholder));
  }
}
