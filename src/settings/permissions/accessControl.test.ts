import { type AccessRequest, hasAccess } from './accessControl';

const entity = (action: string) => ({ type: 'card', id: 'c1', action });

it.each<{ request?: AccessRequest; allowed: boolean }>([
  { allowed: true },
  { request: { widget: 'reports-dashboard' }, allowed: false },
  { request: { widget: 'pos-terminal' }, allowed: false },
  { request: { widget: 'pos-terminal', role: 'staff' }, allowed: true },
  { request: { widget: 'reports-dashboard', role: 'manager' }, allowed: true },
  { request: { widget: 'reports-dashboard', role: 'brand_manager' }, allowed: false },
  { request: { widget: 'admin-panel', role: 'merchant_admin' }, allowed: false },
  { request: { role: 'vip_customer' }, allowed: false },
  { request: { role: 'nobody' }, allowed: false },
  { request: { entity: entity('read') }, allowed: true },
  { request: { entity: entity('write') }, allowed: false },
  { request: { entity: entity('update'), role: 'staff' }, allowed: true },
  { request: { entity: entity('delete'), role: 'staff' }, allowed: false },
  { request: { entity: entity('delete'), role: 'manager' }, allowed: true },
  { request: { entity: entity('burn'), role: 'system_admin' }, allowed: false },
])('answers $allowed to $request', ({ request, allowed }) => {
  expect(hasAccess(request)).toBe(allowed);
});
