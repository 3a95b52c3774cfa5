import { createElement, useEffect, useRef } from 'react';
import { StyleSheet } from 'react-native';
import { files } from '../files/index.web';
import type { MovingPictureView } from './types';

export const MovingPicture: MovingPictureView = ({ uri, isPaused = false, onShown, style }) => {
  const video = useRef<HTMLVideoElement>(null);
  useEffect(() => {
    // A browser may refuse to play, and then the first picture stands.
    if (isPaused) video.current?.pause();
    else void video.current?.play()?.catch(() => undefined);
  }, [isPaused]);
  return createElement('video', {
    ref: video,
    src: uri.startsWith('file:') ? files.toUri(uri) : uri,
    muted: true,
    loop: true,
    playsInline: true,
    'aria-hidden': true,
    tabIndex: -1,
    onLoadedData: onShown,
    style: { width: '100%', height: '100%', ...StyleSheet.flatten(style), objectFit: 'cover' },
  });
};
