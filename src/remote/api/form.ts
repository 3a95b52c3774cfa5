import type { HttpForm } from '@/platform/http/types';

/**
 * The body of a call that uploads files, next to plain texts. A type of its own, because a record
 * that happens to have a member `fields` is none.
 */
export class MultipartForm implements HttpForm {
  constructor(readonly fields: HttpForm['fields']) {}
}
