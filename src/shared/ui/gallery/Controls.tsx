/** The gallery's page of shared controls. */
import { Pictures } from './Pictures';

export default function Controls() {
  return (
    <>
      <Pictures />
    </>
  );
}
