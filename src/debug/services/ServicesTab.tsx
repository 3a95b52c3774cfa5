/** All that the app's services and its machinery can do, also what no screen asks of them yet: to be called. */
import { useState } from 'react';
import { messageOf } from '@/core/errors/caught';
import { parseJson } from '@/core/util/objects';
import { safeSerializeRealmObject } from '../database/serialize';
import { attempt, tell } from '../parts/acts';
import { ActionRow, DebugPage, DebugSection, InnerHead, Note } from '../parts/frame';
import { JSONViewer } from '../parts/JSONViewer';
import { JsonInput } from '../parts/JsonInput';
import { SearchedList } from '../parts/SearchedList';
import { useInnerBack } from '../parts/useInnerBack';
import { useLoaded } from '../parts/useLoaded';
import { type Operation, readOperations } from './operations';

const describe = ({ leastValues }: Operation): string =>
  leastValues === 0 ? 'needs nothing' : `needs ${leastValues === 1 ? 'a value' : `${leastValues} values`}`;

export function ServicesTab() {
  const [operations = []] = useLoaded(readOperations);
  const [chosen, setChosen] = useState<Operation | null>(null);
  if (chosen) return <OperationForm operation={chosen} onClose={() => setChosen(null)} />;
  return (
    <SearchedList
      what="operations"
      items={operations}
      nameOf={({ name }) => name}
      noteOf={describe}
      onChoose={setChosen}
    />
  );
}

interface OperationFormProps {
  readonly operation: Operation;
  readonly onClose: () => void;
}

function OperationForm({ operation, onClose }: OperationFormProps) {
  const [text, setText] = useState('[]');
  const [outcome, setOutcome] = useState<{ readonly answer: unknown }>();
  useInnerBack(true, onClose);
  const call = () =>
    attempt(
      async () => {
        const values = parseJson(text);
        if (!Array.isArray(values)) return tell('No JSON', 'The values have to be a list.');
        const answer = safeSerializeRealmObject(await operation.call(...values));
        setOutcome({ answer: answer ?? 'nothing' });
      },
      'It has failed',
      messageOf,
    );
  return (
    <DebugPage>
      <InnerHead title={operation.name} backLabel="All operations" onClose={onClose} />
      <DebugSection defaultExpanded title="Values">
        <Note text={`A list in the order of the operation’s own; it ${describe(operation)}.`} />
        <JsonInput label="Values as JSON" value={text} onChange={setText} />
        <ActionRow actions={[{ label: 'Call', run: call }]} />
      </DebugSection>
      {outcome ? <JSONViewer title="Done" data={outcome} defaultExpanded /> : null}
    </DebugPage>
  );
}
