import { Events } from '@/core/events/catalogue';
import { ActionWidget } from './action/actionWidget';
import { buildWidget } from './testing/buildWidget';

it.each([true, false])(
  'shows whoever refused the camera the way to allow it, and goes on when it is %s',
  async (granted) => {
    const executeMultiple = jest.fn(async () => ({ success: true, uiActions: [] }));
    const { widget, bus, heard } = await buildWidget(
      ActionWidget,
      {
        kind: 'action',
        param: { object: 'media', action: 'photo', data: {} },
        requires: { permissions: ['camera'] },
      },
      { permissionRepository: { requestPermission: async () => false }, actionService: { executeMultiple } },
    );
    bus.on(Events.UI_MODAL_SHOW, (request) => {
      if (request.modalType === 'permission') request.onResult?.({ granted, dismissed: !granted, status: 'blocked' });
    });
    await widget.onPress();
    expect(heard(Events.UI_MODAL_SHOW)).toMatchObject([{ modalType: 'permission', feature: 'camera' }]);
    expect(executeMultiple).toHaveBeenCalledTimes(granted ? 1 : 0);
  },
);
