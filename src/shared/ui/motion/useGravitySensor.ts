/** Which way is down, for pictures that tilt with the phone. */
import { SensorType, useAnimatedSensor, useDerivedValue, useReducedMotion } from 'react-native-reanimated';

const EVERY_FRAME_MS = 16;
const HARDLY_EVER_MS = 60_000;

/** Along the three axes, on the UI thread; 0 without a sensor, and for people who want less motion. */
export function useGravitySensor() {
  const isStill = useReducedMotion();
  const { sensor } = useAnimatedSensor(SensorType.GRAVITY, { interval: isStill ? HARDLY_EVER_MS : EVERY_FRAME_MS });
  const gx = useDerivedValue(() => (isStill ? 0 : sensor.value.x));
  const gy = useDerivedValue(() => (isStill ? 0 : sensor.value.y));
  const gz = useDerivedValue(() => (isStill ? 0 : sensor.value.z));
  return { gx, gy, gz };
}
