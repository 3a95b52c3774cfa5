import { act, fireEvent, screen } from '@testing-library/react-native';
import { createRef } from 'react';
import { useSharedValue } from 'react-native-reanimated';
import { MIA } from '@/cards/testing/cardServices';
import { startTestParty } from '@/cards/testing/party';
import { givenMaster } from '@/cards/testing/records';
import { AppError, Source } from '@/core/errors/appError';
import { Service } from '@/core/errors/codes';
import { globalI18nManager } from '@/core/i18n/manager';
import { PersonModel } from '@/data/records/person/person';
import { standIns } from '@/platform/standIns';
import { NetworkMonitor } from '@/remote/network/networkMonitor';
import { resetGlobalThrottle } from '@/shared/ui/primitives/tapGuard';
import { draw } from '@/shared/ui/testing/draw';
import { useJoinLayout } from '../flow/useJoinLayout';
import { FormStage, type FormStageHandle } from './FormStage';

const PROFILE = {
  givenName: 'Mia',
  familyName: 'Tan',
  phoneList: [{ type: 'mobile', fullNumber: '6581234567' }],
  emailList: [{ type: 'home', address: 'mia@mail.test' }],
};
const onSuccess = jest.fn();
const register = jest.fn();
const form = createRef<FormStageHandle>();

function Stage() {
  return (
    <FormStage
      ref={form}
      request={{ cardId: 'cafe', masterId: 'cafe', personId: MIA, mode: 'add', trigger: 'test' }}
      layout={useJoinLayout()}
      brandName="Café"
      isJoining
      onClose={() => undefined}
      isLeaving={() => false}
      onSuccess={onSuccess}
      isPrimarySuccess={false}
      reattachTick={useSharedValue(0)}
    />
  );
}

beforeEach(async () => {
  for (const mock of [onSuccess, register]) mock.mockReset();
  await globalI18nManager.init();
  const { database, cards } = await startTestParty();
  jest.spyOn(cards, 'registerCard').mockImplementation(register);
  jest.spyOn(NetworkMonitor, 'isNetworkAvailable').mockReturnValue(true);
  database.write(() => PersonModel.create(database, { id: MIA, ...PROFILE }));
  givenMaster(database, { id: 'cafe', features: { managed: true }, formTemplate: { name: 'contact' } });
  draw(<Stage />, { database });
  await act(async () => fireEvent.press(screen.getByRole('checkbox', { name: /^I agree/ })));
});
afterEach(() => {
  jest.useRealTimers();
  standIns.reset();
});

const join = () =>
  act(async () => {
    resetGlobalThrottle();
    fireEvent.press(screen.getByTestId('card-edit-primary'));
  });

it('asks for what the profile had answered and the brand refuses', async () => {
  const faults = [{ keyword: 'format', instancePath: '/familyName' }];
  const details = { responseData: { error: { details: faults } } };
  const { FORM_INVALID } = Service.FORM;
  const refusal = new AppError({ code: FORM_INVALID, source: Source.BACKEND, message: 'no', details });
  register.mockRejectedValueOnce(refusal).mockResolvedValue({ id: 'new' });
  expect(screen.queryByLabelText('Family name')).toBeNull();
  await join();
  await act(async () => standIns.pressAlertButton('OK'));
  expect(screen.getByText('Please check this entry.')).toBeTruthy();
  await act(async () => fireEvent.changeText(screen.getByLabelText('Family name'), 'Lang'));
  await join();
  expect(register.mock.lastCall?.[2]).toMatchObject({ givenName: 'Mia', familyName: 'Lang' });
  expect(onSuccess).toHaveBeenCalledWith('new');
});

it('can be left once the brand is silent for ten seconds', async () => {
  register.mockReturnValue(new Promise(() => undefined));
  jest.useFakeTimers();
  await join();
  await act(() => jest.advanceTimersByTimeAsync(9000));
  expect(form.current?.getProgress()).toBe('asked');
  expect(screen.getByRole('button', { name: 'Back' })).toBeDisabled();
  await act(() => jest.advanceTimersByTimeAsync(2000));
  expect(form.current?.getProgress()).toBe('silent');
  expect(screen.getByRole('button', { name: 'Back' })).toBeEnabled();
});
