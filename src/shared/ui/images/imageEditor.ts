/**
 * The way from a picture that may be changed to the camera, the gallery and the crop editor. Those
 * are a large part of the app of their own, which the app hands in from above; without it no picture
 * can be changed.
 */
import { type ComponentType, createContext, type ReactNode } from 'react';

interface Extent {
  readonly width: number;
  readonly height: number;
}

/** What the person made of a picture, and where that lies in the whole, so that it can be changed again. */
export interface EditedPicture {
  readonly uri: string;
  readonly id?: string;
  readonly originalUri?: string;
  readonly cropData?: {
    readonly offset: { readonly x: number; readonly y: number };
    readonly size: Extent;
    readonly image: Extent;
    /** In radians, clockwise. */
    readonly rotate: number;
  };
}

export interface PictureEditor {
  /** The person is at it. */
  readonly loading: boolean;
  /** Asks where the new picture comes from, and goes on from there. */
  readonly showSourceSelection: () => void;
}

export interface EditorConstraints {
  /** Points on the screen for each pixel of the picture. Worked out from the picture unless given. */
  readonly minScale?: number;
  readonly maxScale?: number;
  readonly enableRotation?: boolean;
  /** A picture always fills its frame. */
  readonly fillMode?: 'cover';
}

export interface PictureEditorProps {
  readonly cropFrame: {
    readonly aspectRatio: string;
    readonly shape: 'circle' | 'rectangle';
    /** Whether people may pull it: as it is shaped, unless they are given more or less freedom. */
    readonly mode?: 'fixed' | 'proportional' | 'free';
  };
  readonly constraints?: EditorConstraints;
  /** Ways to a new picture, all of them open unless closed here. */
  readonly allowCamera?: boolean;
  readonly allowGallery?: boolean;
  readonly allowRemove?: boolean;
  readonly currentImageResult?: EditedPicture | null;
  /** The address of a picture that was not made here. */
  readonly directImageUri?: string;
  /** Null when the person removed the picture. */
  readonly onImageChange: (picture: EditedPicture | null) => void;
  readonly onError?: (error: Error) => void;
  readonly children: (editor: PictureEditor) => ReactNode;
}

export const PictureEditorContext = createContext<ComponentType<PictureEditorProps> | null>(null);
