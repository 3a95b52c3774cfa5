import { useVideoPlayer, VideoView } from 'expo-video';
import { useEffect } from 'react';
import { appState } from '../appState';
import type { MovingPictureView } from './types';

export const MovingPicture: MovingPictureView = ({ uri, isPaused = false, onShown, style }) => {
  const player = useVideoPlayer(uri, (created) => {
    created.muted = true;
    created.loop = true;
    // Else the phone never goes to sleep.
    created.keepScreenOnWhilePlaying = false;
    created.staysActiveInBackground = false;
    created.bufferOptions = { preferredForwardBufferDuration: 5, maxBufferBytes: 4_000_000 };
  });
  useEffect(() => {
    const follow = (): void => (isPaused ? player.pause() : player.play());
    follow();
    // Android pauses with the app and leaves it at that.
    return appState.watch((phase) => {
      if (phase === 'active') follow();
    });
  }, [player, isPaused]);
  return (
    <VideoView
      player={player}
      nativeControls={false}
      contentFit="cover"
      surfaceType="textureView"
      onFirstFrameRender={onShown}
      style={style}
    />
  );
};
