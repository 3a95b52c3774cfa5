/** The gallery's page of shared controls. */
import { Choices } from './Choices';
import { Lists } from './Lists';
import { Pictures } from './Pictures';
import { Swipes } from './Swipes';

export default function Controls() {
  return (
    <>
      <Swipes />
      <Lists />
      <Choices />
      <Pictures />
    </>
  );
}
