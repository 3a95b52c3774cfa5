import { act, render } from '@testing-library/react-native';
import { useSharedValue } from 'react-native-reanimated';
import { CameraView, useCameraDevice } from './index';

/** The part of the library that is written for Android, with a phone's camera under it. */
const mockPhone = {
  hasTorch: false,
  supportsLowLightBoost: false,
  isRunning: false,
  heard: {} as Record<'started' | 'stopped', (() => void) | undefined>,
  applied: {} as Record<string, unknown>,
  async apply(name: string, value: unknown, isSupported = true) {
    if (!isSupported) throw new Error(`java.lang.IllegalStateException: No ${name}`);
    if (!mockPhone.isRunning) {
      throw new Error('androidx.camera.core.CameraControl$OperationCanceledException: Camera is not active.');
    }
    mockPhone.applied[name] = value;
  },
  async run(isRunning: boolean) {
    // All that a camera was told is forgotten when it stops.
    mockPhone.applied = {};
    mockPhone.isRunning = isRunning;
    mockPhone.heard[isRunning ? 'started' : 'stopped']?.();
  },
};
jest.mock('react-native-nitro-modules', () => {
  const listen = (name: 'started' | 'stopped') => (listener: () => void) => {
    mockPhone.heard[name] = listener;
    return { remove: () => undefined };
  };
  const controller = {
    setZoom: (zoom: number) => mockPhone.apply('zoom', zoom),
    setTorchMode: (mode: string) => mockPhone.apply('torch', mode, mockPhone.hasTorch),
    configure: async ({ enableLowLightBoost: boost }: { enableLowLightBoost?: boolean }) =>
      boost === undefined || mockPhone.apply('boost', boost, mockPhone.supportsLowLightBoost),
  };
  const session = {
    configure: async () => [controller],
    start: () => mockPhone.run(true),
    stop: () => mockPhone.run(false),
    addOnStartedListener: listen('started'),
    addOnStoppedListener: listen('stopped'),
    addOnErrorListener: () => ({ remove: () => undefined }),
  };
  const factory = {
    createCameraSession: async () => session,
    createPreviewOutput: () => ({}),
    createOrientationManager: () => ({
      startOrientationUpdates: () => undefined,
      stopOrientationUpdates: () => undefined,
    }),
    createDeviceFactory: async () => ({
      addOnCameraDevicesChangedListener: () => ({ remove: () => undefined }),
      cameraDevices: [{ ...mockPhone, id: '0', position: 'back', physicalDevices: [{ type: 'wide-angle' }] }],
    }),
  };
  return {
    NitroModules: { createHybridObject: () => factory },
    getHostComponent: () => 'PreviewView',
    callback: (listener: unknown) => listener,
  };
});

const onError = jest.fn();

function Scanner({ isActive = true, isLit = false }) {
  const device = useCameraDevice('back');
  const zoom = useSharedValue(2);
  return device ? <CameraView {...{ device, isActive, isLit, zoom, onError }} /> : null;
}

it.each([
  { hasTorch: false, supportsLowLightBoost: false, dark: { zoom: 2 }, lit: { zoom: 2 } },
  {
    hasTorch: true,
    supportsLowLightBoost: true,
    dark: { zoom: 2, torch: 'off', boost: true },
    lit: { zoom: 2, torch: 'on' },
  },
])('tells a camera only what it can do, again each time that it starts: $dark', async ({ dark, lit, ...phone }) => {
  Object.assign(mockPhone, phone);
  const { rerender, unmount } = render(<Scanner />);
  await act(async () => undefined);
  expect(mockPhone.applied).toEqual(dark);
  await act(async () => rerender(<Scanner isActive={false} isLit />));
  await act(async () => rerender(<Scanner isLit />));
  expect(mockPhone.applied).toEqual(lit);
  expect(onError).not.toHaveBeenCalled();
  unmount();
});
