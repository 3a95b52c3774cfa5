import { crashService } from '@/platform/crash';
import { crashControls } from '@/platform/crash/index.web';
import { crashReporter } from './crashReporter';

class Foo {}

it('does nothing before its start and groups thrown values after it', () => {
  crashReporter.notify(new Error('early'));
  expect(crashControls.crashReports).toHaveLength(0);
  crashReporter.initialize();
  for (const thrown of [new Foo(), { a: 1 }, 42]) crashReporter.notify(thrown);
  expect(crashControls.crashReports.map(({ groupingHash }) => groupingHash)).toEqual([
    'non-error:js:object:Foo',
    'non-error:js:object:Object',
    'non-error:js:number:42',
  ]);
});

it('survives a service that fails', () => {
  const broken = jest.spyOn(crashService, 'notify').mockImplementation(() => {
    throw new Error('no service');
  });
  expect(() => crashReporter.notify(new Error('x'))).not.toThrow();
  broken.mockRestore();
});
