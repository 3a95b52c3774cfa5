import { generateId } from '@/core/util/ids';
import { getText } from '@/core/util/objects';
import type { Handlers } from '../call';
import { mobileKey } from '../codes';
import { ApiFailure } from '../http/failure';
import { WORLD_ORIGIN } from '../http/origin';
import { accounts } from './accountRows';
import { mergedMembers } from './sync';

export const personCalls: Handlers = {
  'Persons.update': (call, peer) => {
    const { personId } = call.requirePerson();
    if (call.text('id') !== personId) throw new ApiFailure(403, 'request_forbidden');
    const { _delta, ...fields } = call.fields;
    const merged = mergedMembers(fields, { _delta }, peer.records.find('person', personId)?.row ?? {});
    const person = peer.records.put({ ...merged, id: personId, _model: 'person' }, personId);
    return { ...person, sync: [person] };
  },

  /** Who has this very number. Nothing for a number that nobody has proved to be theirs. */
  'Persons.profile': (call, peer) => {
    call.requirePerson();
    const account = accounts(peer).find(({ mobile }) => mobile === mobileKey(call.requiredText('mobile')));
    const person = account && peer.records.find('person', String(account.personId))?.row;
    if (!person?.fullName) return {};
    return { personId: person.id, name: person.fullName, image: getText(person, 'image.original') };
  },

  /** The brand's staff would see it now; nobody waits for the answer. */
  'Persons.checkin': (call) => {
    call.requirePerson();
    return {};
  },

  'Persons.profileImageCreate': (call, peer) => {
    const { personId } = call.requirePerson();
    return peer.records.put({ id: call.text('imageId') || generateId(), _model: 'image' }, personId);
  },

  'Images.profileUpload': (call, peer) => {
    const { personId } = call.requirePerson();
    const [file] = call.files;
    const stored = peer.records.find('image', call.text('id'));
    if (stored?.owner !== personId) throw new ApiFailure(404, 'request_not_found');
    if (!file?.type.startsWith('image/')) throw new ApiFailure(422, 'image_invalid_file');
    const { id } = stored.row;
    const url = `${WORLD_ORIGIN}/uploads/${id}`;
    peer.records.put({ id, _model: 'image', type: file.type, content: file.content.toString('base64') }, personId);
    peer.records.put({ id: personId, _model: 'person', image: { id, original: url } }, personId);
    return { id, original: { url } };
  },

  'Images.profileDelete': (call, peer) => {
    const { personId } = call.requirePerson();
    const id = call.text('id');
    if (peer.records.find('image', id)?.owner !== personId) throw new ApiFailure(404, 'request_not_found');
    peer.records.remove('image', id);
    return {};
  },

  /** Capabilities, permissions and push tokens arrive apart; each call fills in its part. */
  'Installations.register': (call, peer) => {
    const id = call.installationId;
    const personId = call.identity?.personId ?? null;
    // Phones change hands: whose pushes it gets is a matter of the latest sign-in.
    peer.records.put({ ...call.fields, id, personId, _model: 'installation' }, personId);
    return { id };
  },
};
