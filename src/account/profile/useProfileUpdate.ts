import { useState } from 'react';
import { selectProfileError } from '@/data/store/slices/personUI';
import { useAppSelector } from '@/data/store/store';
import { updateProfile } from './saveProfile';

/** For screens that change single parts of the profile. The error outlives the screen, until the next change. */
export function useProfileUpdate() {
  const [isLoading, setLoading] = useState(false);
  const error = useAppSelector(selectProfileError);
  const update: typeof updateProfile = async (change, options) => {
    setLoading(true);
    try {
      return await updateProfile(change, options);
    } finally {
      setLoading(false);
    }
  };
  return { updateProfile: update, isLoading, error };
}
