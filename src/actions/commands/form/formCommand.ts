/** "form": checks values against a form, and lets the person pick one. */
import { Events } from '@/core/events/catalogue';
import type { PlainObject } from '@/core/util/objects';
import type { PickerAnswer, PickerRequest } from '@/shared/ui/modals/pickerModal';
import { BaseActionCommand, type CommandRun } from '../../command/baseCommand';
import { asRead, asWritten, type CommandData, flagIn, memberIn, numberIn, recordIn, textIn } from '../../command/data';
import { done, failed } from '../../command/results';
import type { CommandServices, ServicesOf } from '../../command/services';
import { type CommandHandler, verb } from '../../command/verb';
import type { CommandResult } from '../../types';
import { ActionObject, FormAction } from '../../vocabulary';

type Faults = Readonly<Record<string, unknown>>;

/** The forms engine's own check; it lies beside the actions and is handed in. */
type ValidateForm = (
  schema: PlainObject,
  values: PlainObject,
) => { readonly valid: boolean; readonly errors: Faults; readonly warnings: Faults };

const explain = (code: string, message: string, data: PlainObject): CommandResult =>
  failed(code, message, data, { category: 'business' });

const OPTIONS = { minuteInterval: numberIn, range: numberIn, maxDays: numberIn, showTimeRange: flagIn };

/** What the picker's own settings are made from; all the rest goes to the picker as it is. */
function readRequest(data: CommandData): PickerRequest {
  const { type: _type, mode: _mode, value: _value, options: _options, theme: _theme, ...fieldProps } = asWritten(data);
  const options = recordIn(data, 'options');
  return {
    mode: textIn(data, 'mode'),
    value: memberIn(data, 'value'),
    options: options && asRead(options, OPTIONS),
    theme: textIn(data, 'theme'),
    fieldProps,
  };
}

export class FormActionCommand extends BaseActionCommand {
  readonly object = ActionObject.FORM;
  protected override readonly verbTable = () => import('./formVerbs');

  constructor(
    servicesOf: ServicesOf<CommandServices>,
    private readonly validateForm: ValidateForm,
  ) {
    super(servicesOf);
  }

  private readonly checkForm: CommandHandler = (data) => {
    const form = recordIn(data, 'form');
    if (!form) throw new Error('Form definition is required');
    const { valid, errors, warnings } = this.validateForm(
      { ...recordIn(form, 'schema') },
      { ...recordIn(data, 'data') },
    );
    const faults = { errors: Object.values(errors), warnings: Object.values(warnings) };
    return done({ action: FormAction.VALIDATE, valid, ...faults });
  };

  private readonly editHours: CommandHandler = (data, run) => {
    this.show({ pickerType: 'hoursSettings', fieldProps: { hours: memberIn(data, 'hours') } }, run);
    return done({ action: FormAction.HOURSSETTINGS });
  };

  private readonly editOpeningHours: CommandHandler = (data, run) => {
    this.show({ ...readRequest(data), pickerType: 'openingHours' }, run);
    return done({ action: FormAction.OPENINGHOURS });
  };

  private readonly pick: CommandHandler = async (data, run) => {
    const action = FormAction.SHOWPICKER;
    const pickerType = textIn(data, 'type');
    if (!pickerType) return explain('VALIDATION_ERROR', 'Picker type is required', { action });
    const { data: value, dismissed } = await new Promise<PickerAnswer>((resolve) =>
      this.show({ ...readRequest(data), pickerType, onResult: resolve }, run),
    );
    if (dismissed) return explain('USER_DISMISSED', 'Picker dismissed by user', { action, pickerType });
    return { success: true, value: value ?? null, data: { action, pickerType, value } };
  };

  readonly handlers = {
    [FormAction.VALIDATE]: verb(this.checkForm),
    [FormAction.HOURSSETTINGS]: verb(this.editHours),
    [FormAction.OPENINGHOURS]: verb(this.editOpeningHours),
    [FormAction.SHOWPICKER]: verb(this.pick),
  };

  private show(request: PickerRequest, run: CommandRun): void {
    this.publish(Events.UI_MODAL_SHOW, { ...request, modalType: 'picker' }, run);
  }
}
