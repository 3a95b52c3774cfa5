import type { VerbDescriptor } from '@/actions/command/tables/verbTable';
import type { PlainObject } from '@/core/util/objects';

const isMachinePayData = ({ machineId, machineType, currency, cardMasterIds }: PlainObject): boolean =>
  [machineId, machineType, currency].every((value) => typeof value === 'string') &&
  Array.isArray(cardMasterIds) &&
  cardMasterIds.length > 0;

export const verbs: readonly VerbDescriptor[] = [
  {
    action: 'pay',
    description: 'Payment authorization for vending machines and smart fridges',
    checks: [
      {
        field: 'data',
        message: 'Invalid machine pay data structure',
        code: 'validation_error',
        holds: isMachinePayData,
      },
      {
        field: 'holdAmount',
        message: 'Hold amount is required for smart fridge',
        code: 'missing_param',
        holds: (data) => !isMachinePayData(data) || data.machineType !== 'smartfridge' || Number(data.holdAmount) > 0,
      },
      {
        field: 'card',
        message: 'Card context is required for machine payment',
        code: 'context_required',
        holds: (data, { card }) => card || !isMachinePayData(data),
      },
    ],
    fields: [
      { name: 'machineId', type: 'text', label: 'Machine ID', required: true },
      {
        name: 'machineType',
        type: 'select',
        label: 'Machine Type',
        required: true,
        options: ['smartfridge', 'vending'],
      },
      { name: 'currency', type: 'text', label: 'Currency', required: true },
      { name: 'holdAmount', type: 'number', label: 'Hold Amount' },
      { name: 'cardMasterIds', type: 'array', label: 'Card Master IDs', required: true },
    ],
  },
];
