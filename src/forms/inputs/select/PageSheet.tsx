/** The list in a page sheet of the phone's own, which people swipe down to close. */
import { Modal } from 'react-native';
import { ListContent, type ListContentProps } from './ListContent';

export const PageSheet = (list: ListContentProps) => (
  <Modal
    animationType="slide"
    presentationStyle="pageSheet"
    supportedOrientations={['portrait', 'landscape']}
    onRequestClose={list.onClose}
  >
    <ListContent {...list} />
  </Modal>
);
