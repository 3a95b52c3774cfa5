/** Passkeys as the phone keeps them. All bytes are base64url texts, as WebAuthn writes them in JSON. */

export interface CredentialDescriptor {
  readonly type: 'public-key';
  readonly id: string;
  readonly transports: string[];
}

export type Requirement = 'required' | 'preferred' | 'discouraged';

export interface PasskeyCreation {
  readonly challenge: string;
  readonly rp: { readonly id: string; readonly name: string };
  /** The id comes back as the user handle of every assertion. */
  readonly user: { readonly id: string; readonly name: string; readonly displayName: string };
  readonly pubKeyCredParams: Array<{ readonly type: 'public-key'; readonly alg: number }>;
  readonly timeout: number;
  readonly excludeCredentials: CredentialDescriptor[];
  readonly authenticatorSelection: {
    readonly authenticatorAttachment: 'platform';
    readonly residentKey: Requirement;
    readonly userVerification: Requirement;
  };
}

interface PasskeyQuestion {
  readonly challenge: string;
  readonly rpId: string;
  readonly timeout: number;
  /** Any passkey of the host when there are none. */
  readonly allowCredentials: CredentialDescriptor[];
  readonly userVerification: Requirement;
}

interface Answer<Response> {
  readonly id: string;
  readonly rawId?: string;
  readonly type: string;
  readonly response: Response;
}

type Attestation = Answer<{
  readonly clientDataJSON: string;
  readonly attestationObject: string;
  readonly transports?: readonly string[];
}>;

export type Assertion = Answer<{
  readonly clientDataJSON: string;
  readonly authenticatorData: string;
  readonly signature: string;
  readonly userHandle?: string;
}>;

/** Both show a sheet of the phone's, and fail with a `PasskeyFailure`. */
export interface Passkeys {
  isSupported(): boolean;
  create(request: PasskeyCreation): Promise<Attestation>;
  get(question: PasskeyQuestion): Promise<Assertion>;
}
