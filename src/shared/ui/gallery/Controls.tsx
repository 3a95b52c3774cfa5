/** The gallery's page of shared controls. */
import { Choices } from './Choices';
import { Html } from './Html';
import { Lists } from './Lists';
import { Pictures } from './Pictures';
import { Swipes } from './Swipes';
import { Turns } from './Turns';

export default function Controls() {
  return (
    <>
      <Turns />
      <Swipes />
      <Lists />
      <Choices />
      <Html />
      <Pictures />
    </>
  );
}
