export { MultipartForm } from '@/platform/http/types';
