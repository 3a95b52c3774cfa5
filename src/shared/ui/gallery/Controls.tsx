/** The gallery's page of shared controls. */
import { Choices } from './Choices';
import { Lists } from './Lists';
import { Pictures } from './Pictures';

export default function Controls() {
  return (
    <>
      <Lists />
      <Choices />
      <Pictures />
    </>
  );
}
