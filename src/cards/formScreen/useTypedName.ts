import { type RefObject, useEffect, useState } from 'react';
import { getText } from '@/core/util/objects';
import { isCustomCard } from '@/data/records/cards/cardMaster';
import type { FormHandle } from '@/forms/form/BaseForm';

/** What a person calls a card of their own, letter by letter; brands' cards have their names in their pictures. */
export function useTypedName(
  form: RefObject<FormHandle | null>,
  masterId: string | undefined,
  isFormThere: boolean,
): string | undefined {
  const [name, setName] = useState<string>();
  useEffect(() => {
    const handle = form.current;
    if (!isFormThere || !handle || !isCustomCard(masterId)) return;
    const read = (): void => setName(getText(handle.getValues(), 'cardName') ?? '');
    read();
    const { unsubscribe } = handle.watch(read);
    return unsubscribe;
  }, [form, masterId, isFormThere]);
  return name;
}
