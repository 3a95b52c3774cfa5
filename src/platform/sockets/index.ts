export { openSystemSocket as openSocket } from './systemSocket';
