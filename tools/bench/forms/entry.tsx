/** A form of sixty fields with rules and a schema, which counts how often its fields are drawn. */
import { AppRegistry } from 'react-native';
import type { FormDefinition } from '@/forms/definition/formDefinition';
import { Form } from '@/forms/Form';
import type { InputProps } from '@/forms/inputs/kit/contract';
import { OrvikInput } from '@/forms/inputs/OrvikInput';
import { ThemeProvider } from '@/shared/ui/theme/ThemeProvider';

const drawn: string[] = [];

/** Past React's own record of the value, as a key does. */
const write = Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')?.set;

/** Ends once the form is done with what it was told: its checks answer a moment later. */
const settle = (): Promise<void> =>
  new Promise((resolve) => {
    const { port1, port2 } = new MessageChannel();
    port1.onmessage = () => resolve();
    port2.postMessage(null);
  });

/** The time of each key, from the key to what can be painted. */
async function typeInto(name: string, keys: number): Promise<{ times: number[]; drawn: string[] }> {
  const input = document.querySelector<HTMLInputElement>(`[aria-label="${name}"]`);
  if (!input) throw new Error(`No field ${name}`);
  const times: number[] = [];
  drawn.length = 0;
  for (let key = 0; key < keys; key += 1) {
    await new Promise((resolve) => setTimeout(resolve));
    const startedAt = performance.now();
    write?.call(input, 'y'.repeat(1 + (key % 50)));
    input.dispatchEvent(new Event('input', { bubbles: true }));
    await settle();
    input.getBoundingClientRect();
    times.push(performance.now() - startedAt);
  }
  return { times, drawn: [...new Set(drawn)] };
}
Object.assign(globalThis, { typeInto });

function Counted(props: InputProps) {
  drawn.push(String(props.name));
  return <OrvikInput {...props} />;
}

const names = Array.from({ length: 60 }, (_, index) => `field${index}`);
const isFilled = { type: 'SCHEMA', scope: 'field0', schema: { type: 'string', minLength: 1 } };
const fields = names.map((name, index) => ({
  name,
  label: name,
  inputComponent: Counted,
  ...(index % 10 === 9 && { rule: { effect: 'ENABLE', condition: isFilled } }),
}));

const definition: FormDefinition = {
  schema: {
    type: 'object',
    required: names.slice(0, 10),
    properties: Object.fromEntries(names.map((name) => [name, { type: 'string', maxLength: 60, pattern: '^[^<>]*$' }])),
  },
  view: {
    elements: Array.from({ length: 6 }, (_, section) => ({
      renderType: 'section',
      title: `Section ${section}`,
      elements: fields.slice(section * 10, section * 10 + 10),
    })),
  },
};

AppRegistry.registerComponent('form', () => () => (
  <ThemeProvider initialMode="light">
    <Form definition={definition} />
  </ThemeProvider>
));
AppRegistry.runApplication('form', { rootTag: document.getElementById('root') });
