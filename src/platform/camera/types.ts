/** One camera for codes and for photos: a phone lends it to one view at a time. */
import type { Ref } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import type { SharedValue } from 'react-native-reanimated';
import type { CodeFormat, FoundCode } from '../imageCodes/types';

export type CameraSide = 'back' | 'front';

export interface CameraDevice {
  readonly id: string;
  readonly side: CameraSide;
  readonly canFocus: boolean;
  /** A lamp that shines as long as it is wanted. */
  readonly hasLight: boolean;
  /** Factors; at 1 the picture is as its wide-angle lens shows it. */
  readonly minZoom: number;
  readonly maxZoom: number;
}

/** What it is made of, for reports of crashes inside it. */
interface CameraParts {
  readonly isMultiCam: boolean;
  readonly physicalDevices: readonly string[];
  /** The largest, in pixels. */
  readonly photoWidth?: number;
  readonly photoHeight?: number;
  readonly videoWidth?: number;
  readonly videoHeight?: number;
}

export type DescribeCamera = (device: CameraDevice) => CameraParts;

interface Size {
  readonly width: number;
  readonly height: number;
}

/** All codes of one picture, perhaps none. The picture fills the view: what doesn't fit is cut off on both sides. */
export interface CodeSighting {
  readonly codes: readonly FoundCode[];
  readonly picture: Size;
}

/** As the camera's view showed it, a mirrored picture too. The size is that of the upright picture. */
export interface CameraPhoto extends Size {
  /** A file that the system may clear away at any time. */
  readonly uri: string;
  /** How far the phone's screen showed the picture turned clockwise, in quarters, when it was taken. */
  readonly shownTurn: number;
}

export interface CameraHandle {
  /** In points of the view. */
  focusAt(point: { readonly x: number; readonly y: number }): Promise<void>;
  takePhoto(options: { readonly hasFlash: boolean }): Promise<CameraPhoto>;
}

export interface CameraViewProps {
  readonly ref?: Ref<CameraHandle>;
  readonly device: CameraDevice;
  readonly isActive: boolean;
  readonly isLit?: boolean;
  /** Between the device's least and greatest. */
  readonly zoom?: SharedValue<number>;
  /** Codes of these formats are looked for; the list must stay the same one while nothing changes. */
  readonly codeFormats?: readonly CodeFormat[];
  readonly onCodes?: (sighting: CodeSighting) => void;
  readonly takesPhotos?: boolean;
  readonly onReady?: () => void;
  readonly onStarted?: () => void;
  readonly onStopped?: () => void;
  readonly onPreviewStarted?: () => void;
  readonly onPreviewStopped?: () => void;
  readonly onShutter?: () => void;
  readonly onError?: (error: Error) => void;
  readonly style?: StyleProp<ViewStyle>;
}

/** Undefined while nobody knows yet, null for a phone without such a camera. */
export type UseCameraDevice = (side: CameraSide) => CameraDevice | null | undefined;
