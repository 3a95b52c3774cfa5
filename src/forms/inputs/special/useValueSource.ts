import { Keyboard } from 'react-native';
import { EventSource, emitSystemEvent } from '@/core/events/bus';
import { Events, NavigationSource } from '@/core/events/catalogue';
import { feel } from '@/core/events/feel';
import { asText } from '@/core/util/objects';
import { getCodeScanner } from '@/forms/codeScanner';
import type { ExtendedConfig } from '@/forms/inputs/kit/inputConfigs';
import { useFormArrayContext } from '@/forms/layout/formArrayContext';

const nothing = () => undefined;
const textsOf = (list: unknown) =>
  Array.isArray(list) ? list.filter((entry): entry is string => typeof entry === 'string') : undefined;

interface ValueSource {
  readonly config: ExtendedConfig;
  /** The field's; it says which row of a list the field is in. */
  readonly name?: string;
  readonly value: unknown;
  readonly onResult: (result: unknown) => void;
}

/** Opens the screen or the scanner where a value is chosen. */
export function useValueSource({ config, name, value, onResult }: ValueSource): () => Promise<void> {
  const list = useFormArrayContext();
  return async () => {
    const { source, valueMapping } = config;
    if (!source) return;
    Keyboard.dismiss();
    feel('impactMedium');
    const { beforeNavigate, getParams, params, ...target } = source.config ?? {};
    if (beforeNavigate && !(await beforeNavigate())) return;
    if (source.type === 'scanner') {
      const code = await getCodeScanner().scan({
        barcodeTypes: textsOf(target.barcodeTypes),
        preferredTypes: textsOf(target.preferredTypes),
        description: asText(target.description),
        enablePreview: target.enablePreview === true,
      });
      if (code) onResult(code);
      return;
    }
    const row = /\.(\d+)(?=\.|$)/.exec(name ?? '')?.[1];
    const outbound = valueMapping?.outbound;
    const request = {
      ...target,
      flowType: NavigationSource.FORM,
      params: {
        ...params,
        ...getParams?.(value),
        value: outbound ? outbound(value) : value,
        onSuccess: onResult,
        ...(list && row ? { onDelete: () => list.remove(Number(row)) } : {}),
        onCancel: nothing,
        onClose: nothing,
        onError: nothing,
      },
    };
    emitSystemEvent(Events.NAVIGATION_REQUESTED, request, EventSource.USER, 'ExtendedInput');
  };
}
