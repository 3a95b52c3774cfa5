import { parsePhoneDetails } from '@/core/phone/mobileNumber';
import type { Call, Handlers, Peer } from '../call';
import { mobileKey } from '../codes';
import { ApiFailure } from '../http/failure';
import type { Row } from '../records';
import { welcomeLetter } from '../world/messages';
import { memberCard, preferences } from '../world/wallet';
import { accountOf, accounts, identityOf } from './accountRows';
import { endShares } from './cards/shares';

/** What everybody has from the first sign-in on: preferences, and the product's own card. */
function welcome(personId: string, peer: Peer): void {
  if (peer.records.live('usersettings', personId).length > 0) return;
  peer.records.put(preferences(personId, ''), personId);
  const card = peer.records.put(memberCard(personId, personId, Date.now()), personId);
  peer.records.put(welcomeLetter(personId, card.id), personId);
}

/** Cards that a brand issued to the person before the first sign-in, each with its card master. */
function startupCards(personId: string, peer: Peer): Row[] {
  const issued = peer.records.live('card', personId).filter((card) => card.preIssued);
  return issued.flatMap((card) => {
    const master = peer.records.find('cardmaster', String(card.masterId));
    return master ? [card, master.row] : [];
  });
}

function changeMobile(call: Call, peer: Peer): Row {
  const mobile = mobileKey(call.requiredText('mobile'));
  peer.codes.redeem(peer.codes.tokenFor(mobile), call.requiredText('code'));
  peer.records.put({ id: call.requirePerson().accountId, _model: 'account', mobile }, call.requirePerson().personId);
  const person = peer.records.find('person', call.requirePerson().personId)?.row;
  const [first = {}, ...others] = Array.isArray(person?.phoneList) ? person.phoneList : [];
  const { countryCode, number, country } = parsePhoneDetails(`+${mobile}`);
  const phoneList = [{ ...first, fullNumber: mobile, countryCode, number, regionCode: country }, ...others];
  return peer.records.put(
    { id: call.requirePerson().personId, _model: 'person', phoneList },
    call.requirePerson().personId,
  );
}

export const accountCalls: Handlers = {
  'Accounts.otp': (call, peer) => {
    const { mobile } = call.record('profile');
    return { verifyToken: peer.codes.request(String(mobile ?? '')), channel: call.record('options').channel ?? 'sms' };
  },

  'Accounts.otpVerify': (call, peer) => {
    const mobile = peer.codes.redeem(call.requiredText('verifyToken'), call.requiredText('code'));
    const identity = identityOf(accountOf(mobile, peer));
    welcome(identity.personId, peer);
    const person = peer.records.find('person', identity.personId)?.row;
    const registered = Boolean(person?.registeredAt);
    return {
      token: peer.tokens.issue(identity),
      flow: registered ? 'login' : 'register',
      sync: [...(person ? [person] : []), ...(registered ? [] : startupCards(identity.personId, peer))],
    };
  },

  'Accounts.refreshToken': (call, peer) => ({ token: peer.tokens.issue(call.requirePerson()) }),

  'Accounts.launch': (call, peer) => ({
    token: peer.tokens.issue(call.requirePerson()),
    latestVersion: peer.versions.latest,
    minimumVersion: peer.versions.minimum,
  }),

  'Accounts.logout': ({ installationId: id }, { records }) => {
    if (records.find('installation', id)) records.put({ id, personId: null, _model: 'installation' }, null);
    return {};
  },

  'Accounts.changeMobile': (call, peer) => {
    const mobile = mobileKey(call.requiredText('mobile'));
    const holder = accounts(peer).find((account) => account.mobile === mobile);
    if (holder) {
      throw new ApiFailure(
        409,
        holder.id === call.requirePerson().accountId ? 'account_mobile_same' : 'account_mobile_in_use',
      );
    }
    peer.codes.request(call.text('mobile'));
    return { channel: call.text('channel') || 'sms' };
  },

  'Accounts.verifyChangeMobile': changeMobile,

  'Accounts.delete': (call, peer) => {
    const { personId } = call.requirePerson();
    endShares(peer, personId);
    for (const { row, owner } of peer.records.snapshot()) {
      if (owner === personId) peer.records.remove(row._model, row.id);
    }
    return {};
  },
};
