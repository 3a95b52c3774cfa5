import { Events } from '@/core/events/catalogue';
import { ActionWidget } from './action/actionWidget';
import { BaseWidget } from './baseWidget';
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

class Door extends BaseWidget {
  readonly opened: string[] = [];
  protected open(): void {
    this.opened.push('door');
  }
  protected override openOptions(): void {
    this.opened.push('options');
    this.onDone();
  }
}
const online = { kind: 'uri', label: '{{person.name}}' };

it('offers what else it can do to a long press, under the conditions of a tap', async () => {
  const { widget, heard } = await buildWidget(Door, online, {});
  await widget.onLongPress();
  expect(widget.opened).toEqual(['options']);
  expect(heard(Events.UI_HAPTIC_FEEDBACK)).toMatchObject([{ type: 'impactMedium' }]);
  const tooNew = await buildWidget(Door, { ...online, minAppVersion: '999.0.0' }, {});
  await tooNew.widget.onLongPress();
  expect(tooNew.widget.opened).toEqual([]);
  expect(tooNew.heard(Events.UI_UPDATE_REQUIRED)).toHaveLength(1);
});

it('lets nobody in while it is locked, and tells who waits when it opens again', async () => {
  const { widget } = await buildWidget(Door, online, {});
  await widget.lock();
  await widget.onPress();
  const waiting = widget.lock();
  expect([widget.opened, widget.isLocked]).toEqual([[], true]);
  widget.unlock();
  await waiting;
  await widget.onPress();
  expect([widget.opened, widget.isLocked]).toEqual([['door'], false]);
});

it('takes over one thing that is new, and keeps the rest of what it knows', async () => {
  const { widget } = await buildWidget(
    Door,
    { ...online, param: { at: '{{place.name}}' } },
    {},
    { person: { name: 'Ana' } },
  );
  await widget.update({ place: { name: 'Quay' } as never });
  expect([widget.label, widget.param]).toEqual(['Ana', { at: 'Quay' }]);
});
