/**
 * Every error code of the app: the groups it raises itself, then the two namespaces it
 * shares with the backend. The code picks the text a person reads ("err." and the code).
 */

export const NETWORK = {
  NETWORK_OFFLINE: 'network_offline',
  NETWORK_TIMEOUT: 'network_timeout',
  NETWORK_REQUIRED: 'network_required',
  REQUEST_UNAUTHORIZED: 'request_unauthorized',
  REQUEST_FORBIDDEN: 'request_forbidden',
  REQUEST_NOT_FOUND: 'request_not_found',
  REQUEST_CONFLICT: 'request_conflict',
  REQUEST_RATE_LIMITED: 'request_rate_limited',
  REQUEST_SERVER_ERROR: 'request_server_error',
  REQUEST_CIRCUIT_OPEN: 'request_circuit_open',
  REQUEST_VALIDATION_ERROR: 'request_validation_error',
  REQUEST_INVALID: 'request_invalid',
} as const;

export const SCAN = {
  SCAN_READ_FAILED: 'scan_read_failed',
  SCAN_TAG_INVALID: 'scan_tag_invalid',
  SCAN_NOT_SUPPORTED: 'scan_not_supported',
  SCAN_DISABLED: 'scan_disabled',
} as const;

export const NFC = {
  NFC_NOT_SUPPORTED: 'nfc_not_supported',
  NFC_NOT_ENABLED: 'nfc_not_enabled',
  NFC_READ_FAILED: 'nfc_read_failed',
  NFC_WRITE_FAILED: 'nfc_write_failed',
  NFC_AUTH_FAILED: 'nfc_auth_failed',
  NFC_PASSWORD_FAILED: 'nfc_password_failed',
} as const;

export const PASSKEY = {
  PASSKEY_USER_CANCELLED: 'passkey_user_cancelled',
  PASSKEY_TIMEOUT: 'passkey_timeout',
  PASSKEY_SETUP_FAILED: 'passkey_setup_failed',
  PASSKEY_NO_CREDENTIALS: 'passkey_no_credentials',
  PASSKEY_INVALID: 'passkey_invalid',
  PASSKEY_NOT_FOUND: 'passkey_not_found',
  PASSKEY_IN_PROGRESS: 'passkey_in_progress',
  PASSKEY_NOT_REGISTERED: 'passkey_not_registered',
  PASSKEY_MAPPING_NOT_FOUND: 'passkey_mapping_not_found',
  PASSKEY_CREDENTIAL_MISMATCH: 'passkey_credential_mismatch',
  PASSKEY_NOT_SUPPORTED: 'passkey_not_supported',
} as const;

export const VALIDATION = {
  VALIDATION_REQUIRED: 'validation_required',
  VALIDATION_FORMAT: 'validation_format',
  VALIDATION_MIN_LENGTH: 'validation_min_length',
  VALIDATION_MAX_LENGTH: 'validation_max_length',
  VALIDATION_CONFIG: 'validation_config',
} as const;

export const SYSTEM = {
  SYSTEM_ERROR: 'system_error',
  SYSTEM_PAYMENT_ERROR: 'system_payment_error',
  SYSTEM_ORDER_ERROR: 'system_order_error',
  SYSTEM_CARD_ERROR: 'system_card_error',
  SYSTEM_NAVIGATION_ERROR: 'navigation_failed',
} as const;

export const PAYMENT = {
  PAYMENT_NO_METHOD_SELECTED: 'payment_no_method_selected',
  PAYMENT_CARD_NOT_SELECTED: 'payment_card_not_selected',
  PAYMENT_INSUFFICIENT_BALANCE: 'payment_insufficient_balance',
  PAYMENT_METHOD_UNAVAILABLE: 'payment_method_unavailable',
  PAYMENT_AUTHENTICATION_REQUIRED: 'payment_authentication_required',
  PAYMENT_PROVIDER_CONFIG_ERROR: 'payment_provider_config_error',
  PAYMENT_INVALID_STATE: 'payment_invalid_state',
  PAYMENT_INVALID_METHOD: 'payment_invalid_method',
  PAYMENT_METHOD_NOT_SUPPORTED: 'payment_method_not_supported',
  PAYMENT_TYPE_NOT_SUPPORTED: 'payment_type_not_supported',
  PAYMENT_CARD_INVALID: 'payment_card_invalid',
  PAYMENT_PROCESSING_ERROR: 'payment_processing_error',
  PAYMENT_INTENT_ALREADY_CLAIMED: 'payment_intent_already_claimed',
  PAYMENT_INTENT_UNEXPECTED_STATE: 'payment_intent_unexpected_state',
  PAYMENT_METHOD_NOT_FOUND: 'payment_method_not_found',
  PAYMENT_VOUCHER_UNUSABLE: 'payment_voucher_unusable',
  PAYMENT_PROVIDER_AUTH_FAILED: 'payment_provider_auth_failed',
} as const;

export const RECEPTION = {
  PHONE_EMPTY: 'phone_empty',
  PHONE_INVALID: 'phone_invalid',
  CODE_EMPTY: 'code_empty',
  CODE_INVALID: 'code_invalid',
  ACCOUNT_SUSPENDED: 'account_suspended',
  ACCOUNT_VCODE_EXPIRED: 'account_vcode_expired',
  ACCOUNT_VERIFICATION_REQUIRED: 'account_verification_required',
  SESSION_INVALID: 'reception_session_invalid',
  PROFILE_SAVE_FAILED: 'reception_profile_save_failed',
} as const;

export const CARD = {
  CARD_QUALIFICATION_TIMEOUT: 'card_qualification_timeout',
  CARD_REGISTRATION_PROVIDER_UNAVAILABLE: 'card_registration_provider_unavailable',
  CARD_ELIGIBILITY_CHECK_FAILED: 'card_eligibility_check_failed',
  CARD_QUALIFICATION_SERVICE_UNAVAILABLE: 'card_qualification_service_unavailable',
  CARD_REGISTRATION_FAILED: 'card_registration_failed',
  CARD_SAVE_FAILED: 'card_save_failed',
  CARD_DATA_MISSING: 'card_data_missing',
} as const;

export const COMMERCE = {
  BAG_NOT_FOUND: 'bag_not_found',
  BAG_LOCKED: 'bag_locked',
  PLACE_CLOSED: 'place_closed',
  CHECKOUT_CANCELLED: 'checkout_cancelled',
  PRODUCT_NOT_FOUND: 'product_not_found',
  FULFILLMENT_EXPIRED: 'fulfillment_expired',
  ORDER_INVALID_QUANTITY: 'order_invalid_quantity',
  ORDER_INVALID_AMOUNT: 'order_invalid_amount',
  ORDER_PRICE_MISMATCH: 'order_price_mismatch',
  ORDER_MINIMUM_NOT_MET: 'order_minimum_not_met',
} as const;

export const SHARING = {
  SHARING_SMS_FAILED: 'sharing_sms_failed',
  SHARING_NOTIFICATION_FAILED: 'sharing_notification_failed',
  SHARING_CONTACT_PERMISSION_DENIED: 'sharing_contact_permission_denied',
  SHARING_CANCELLED: 'sharing_cancelled',
  SHARING_FAILED: 'sharing_failed',
  SHARING_NOT_FOUND: 'sharing_not_found',
  SHARING_CANCEL_FAILED: 'sharing_cancel_failed',
  SHARING_ACCEPT_FAILED: 'sharing_accept_failed',
  SHARING_DECLINE_FAILED: 'sharing_decline_failed',
} as const;

export const LOCATION = {
  LOCATION_PERMISSION_DENIED: 'location_permission_denied',
  LOCATION_UNAVAILABLE: 'location_unavailable',
  LOCATION_TIMEOUT: 'location_timeout',
  LOCATION_LOW_ACCURACY: 'location_low_accuracy',
  LOCATION_INVALID_COORDINATES: 'location_invalid_coordinates',
  LOCATION_GEOCODING_FAILED: 'location_geocoding_failed',
  LOCATION_NO_RESULTS: 'location_no_results',
  LOCATION_NETWORK_ERROR: 'location_network_error',
  LOCATION_QUOTA_EXCEEDED: 'location_quota_exceeded',
  SPOT_SESSION_NOT_FOUND: 'spot_session_not_found',
  SPOT_SESSION_EXPIRED: 'spot_session_expired',
  SPOT_CAPACITY_EXCEEDED: 'spot_capacity_exceeded',
  SPOT_GPS_OUT_OF_RANGE: 'spot_gps_out_of_range',
  SPOT_STORAGE_ERROR: 'spot_storage_error',
} as const;

export const REPOSITORY = {
  REPOSITORY_NOT_FOUND: 'repository_not_found',
  REPOSITORY_VALIDATION_ERROR: 'repository_validation_error',
  REPOSITORY_OPERATION_FAILED: 'repository_operation_failed',
  REPOSITORY_CONFLICT: 'repository_conflict',
  REPOSITORY_BUSINESS_RULE_VIOLATION: 'repository_business_rule_violation',
  REPOSITORY_CONFIG_ERROR: 'repository_config_error',
  REPOSITORY_PERFORMANCE_ERROR: 'repository_performance_error',
} as const;

export const PROVIDER = {
  PROVIDER_UNAVAILABLE: 'provider_unavailable',
  PROVIDER_NETWORK_ERROR: 'provider_network_error',
  PROVIDER_TIMEOUT: 'provider_timeout',
  PROVIDER_RATE_LIMITED: 'provider_rate_limited',
  PROVIDER_INVALID_CREDENTIALS: 'provider_invalid_credentials',
  PROVIDER_INVALID_CONFIG: 'provider_invalid_config',
  PROVIDER_NOT_FOUND: 'provider_not_found',
  PROVIDER_FEATURE_NOT_SUPPORTED: 'provider_feature_not_supported',
  PROVIDER_USER_CANCELLED: 'provider_user_cancelled',
} as const;

export const ME = {
  ME_NO_PROFILE_DATA: 'me_no_profile_data',
} as const;

export const IMAGE = {
  IMAGE_SURFACE_FAILED: 'image_surface_failed',
  IMAGE_SNAPSHOT_FAILED: 'image_snapshot_failed',
  IMAGE_CANVAS_FAILED: 'image_canvas_failed',
  IMAGE_SAVE_FAILED: 'image_save_failed',
  IMAGE_MEMORY_FAILED: 'image_memory_failed',
  IMAGE_TOO_LARGE: 'image_too_large',
  IMAGE_INVALID_FILE: 'image_invalid_file',
  IMAGE_FILE_TOO_LARGE: 'image_file_too_large',
  IMAGE_CAPTURE_FAILED: 'image_capture_failed',
  IMAGE_NO_URI: 'image_no_uri',
  IMAGE_SELECT_FAILED: 'image_select_failed',
} as const;

export const ACTION = {
  ACTION_INVALID_OBJECT: 'object_invalid',
  ACTION_INVALID_ACTION: 'action_invalid',
  ACTION_MISSING_PARAM: 'missing_param',
  ACTION_INVALID: 'invalid',
  ACTION_VALIDATION_ERROR: 'validation_error',
  ACTION_CONTEXT_INVALID: 'context_invalid',
  ACTION_CONTEXT_REQUIRED: 'context_required',
  ACTION_CONTEXT_RESOLUTION_FAILED: 'context_resolution_failed',
  ACTION_NO_PERMISSION: 'no_permission',
  ACTION_PERMISSION_DENIED: 'permission_denied',
  ACTION_OBJECT_ILLEGAL: 'object_illegal',
  ACTION_ILLEGAL: 'action_illegal',
  ACTION_TEMPLATE_RENDER_ERROR: 'template_render_error',
  ACTION_BUSINESS_RULE_VIOLATION: 'business_rule_violation',
  ACTION_SOCKET_NOT_FOUND: 'socket_not_found',
  ACTION_CARDMASTER_NOT_FOUND: 'cardmaster_not_found',
  ACTION_NOT_FOUND: 'not_found',
  ACTION_CARD_REQUIRED: 'card_required',
  ACTION_NETWORK_ERROR: 'network_error',
  ACTION_PROCESSING: 'processing',
  ACTION_TIMEOUT: 'action_timeout',
  ACTION_EXECUTION_TIMEOUT: 'execution_timeout',
  ACTION_EXECUTION_FAILED: 'execution_failed',
  ACTION_FAILED: 'action_failed',
  ACTION_CANCELLED: 'cancelled',
  ACTION_UNKNOWN: 'unknown',
  ACTION_JOURNEY_FAILED: 'journey_failed',
  ACTION_DEFERRED_LIMIT_EXCEEDED: 'deferred_limit_exceeded',
  ACTION_SYSTEM_ERROR: 'system_error',
} as const;

export const APPLET = {
  APPLET_RESOURCE_MISSING: 'applet_resource_missing',
  APPLET_RUNTIME_ERROR: 'applet_runtime_error',
  APPLET_LOAD_FAILED: 'applet_load_failed',
} as const;

export const OFFER = {
  OFFER_WAS_REDEEMED: 'offer_was_redeemed',
  OFFER_WAS_DELETED: 'offer_was_deleted',
  OFFER_EXCEEDED_LIMIT: 'offer_exceeded_limit',
  OFFER_FULLY_ISSUED: 'offer_fully_issued',
  OFFER_HAS_END: 'offer_has_end',
  OFFER_QUALIFY_FAILED: 'offer_qualify_failed',
  OFFER_RESERVE_FAILED: 'offer_reserve_failed',
  OFFER_PROCESS_FAILED: 'offer_process_failed',
  OFFER_NOT_FOUND: 'offer_not_found',
} as const;

export const NOTIFICATION = {
  NOTIFICATION_INIT_FAILED: 'notification_init_failed',
  NOTIFICATION_NOT_INITIALIZED: 'notification_not_initialized',
  NOTIFICATION_NO_PROVIDERS: 'notification_no_providers',
  NOTIFICATION_PROVIDER_UNAVAILABLE: 'notification_provider_unavailable',
  NOTIFICATION_PERMISSION_DENIED: 'notification_permission_denied',
  NOTIFICATION_TOKEN_FAILED: 'notification_token_failed',
  NOTIFICATION_DISPLAY_FAILED: 'notification_display_failed',
  NOTIFICATION_BADGE_FAILED: 'notification_badge_failed',
} as const;

export const REWARD = {
  REWARD_INVALID_DATA: 'reward_invalid_data',
  REWARD_QUALIFICATION_FAILED: 'reward_qualification_failed',
  REWARD_CALCULATION_FAILED: 'reward_calculation_failed',
} as const;

export const UNKNOWN = {
  UNKNOWN_GENERIC: 'unknown_generic',
} as const;

const UI_ERROR_GROUPS = {
  NETWORK,
  SCAN,
  NFC,
  PASSKEY,
  VALIDATION,
  SYSTEM,
  PAYMENT,
  RECEPTION,
  CARD,
  COMMERCE,
  SHARING,
  LOCATION,
  REPOSITORY,
  PROVIDER,
  ME,
  IMAGE,
  ACTION,
  APPLET,
  OFFER,
  NOTIFICATION,
  REWARD,
  UNKNOWN,
} as const;

/** Account and sign-in codes of the backend. The app names none of them; their texts reach the person. */
export const App = {
  ACCOUNT: {
    ACCOUNT_MOBILE_INVALID: 'account_mobile_invalid',
    ACCOUNT_MOBILE_IN_USE: 'account_mobile_in_use',
    ACCOUNT_MOBILE_SAME: 'account_mobile_same',
    ACCOUNT_MOBILE_NOT_REGISTERED: 'account_mobile_not_registered',
    ACCOUNT_MOBILE_NOT_VERIFIED: 'account_mobile_not_verified',
    ACCOUNT_MOBILE_REQUIRED: 'account_mobile_required',
    ACCOUNT_MOBILE_VERIFIED: 'account_mobile_verified',
    ACCOUNT_MOBILE_REGISTERED: 'account_mobile_registered',
    ACCOUNT_MOBILE_CHANGE_LIMIT: 'account_mobile_change_limit',
    ACCOUNT_PASSWORD_EXPIRED: 'account_password_expired',
    ACCOUNT_PASSWORD_INVALID: 'account_password_invalid',
    ACCOUNT_PASSWORD_TOO_LONG: 'account_password_too_long',
    ACCOUNT_PASSWORD_REQUEST_LIMIT: 'account_password_request_limit',
    ACCOUNT_PASSWORD_CHANGE_LIMIT: 'account_password_change_limit',
    ACCOUNT_PASSWORD_NOT_MATCH: 'account_password_not_match',
    ACCOUNT_VCODE_INVALID: 'account_vcode_invalid',
    ACCOUNT_VCODE_REQUEST_LIMIT: 'account_vcode_request_limit',
    ACCOUNT_NOT_FOUND: 'account_not_found',
    ACCOUNT_DEACTIVATED: 'account_deactivated',
    ACCOUNT_VERSION_MISMATCH: 'account_version_mismatch',
    ACCOUNT_ID_MISSING: 'account_id_missing',
    ACCOUNT_PROMPT_UPGRADE_LIMIT: 'account_prompt_upgrade_limit',
  },
  AUTH: {
    AUTH_INVALID_LOGIN: 'auth_invalid_login',
    AUTH_INVALID_TOKEN: 'auth_invalid_token',
    AUTH_USER_NOT_FOUND: 'auth_user_not_found',
    AUTH_ACCOUNT_NOT_FOUND: 'auth_account_not_found',
    AUTH_INVALID_PASSWORD: 'auth_invalid_password',
  },
  APP_UPGRADE_REQUIRED: 'app_upgrade_required',
} as const;

/** Codes that the backend sends and the app raises for the same conditions. */
export const Service = {
  PAYMENT: {
    PAYMENT_CANCELED: 'payment_canceled',
    PAYMENT_DECLINED: 'payment_declined',
    PAYMENT_CARD_DECLINED: 'payment_card_declined',
    PAYMENT_CARD_EXPIRED: 'payment_card_expired',
    PAYMENT_INSUFFICIENT_FUNDS: 'payment_insufficient_funds',
    PAYMENT_TYPE_NOT_SUPPORTED: 'payment_type_unsupported',
    PAYMENT_FAILED: 'payment_failed',
    PAYMENT_PENDING: 'payment_pending',
    PAYMENT_NOT_AUTHORIZED: 'payment_not_authorized',
    AMOUNT_TOO_SMALL: 'amount_too_small',
  },
  ORDER: {
    ORDER_INVALID: 'order_invalid',
    ORDER_NOT_FOUND: 'order_not_found',
    ORDER_FAILED: 'order_failed',
    ITEM_NOT_FOUND: 'item_not_found',
    ITEM_NO_STOCK: 'item_no_stock',
    DISCOUNT_CANNOT_USE: 'discount_cannot_use',
    FULFILLMENT_UNAVAILABLE: 'fulfillment_unavailable',
    ORDER_MACHINE_BUSY: 'order_machine_busy',
    ORDER_MACHINE_DOOR_OPENED: 'order_machine_door_opened',
    ORDER_MACHINE_UNAVAILABLE: 'order_machine_unavailable',
  },
  CARD: {
    CARD_NOT_FOUND: 'card_not_found',
    CARD_MAXIMUM_LIMIT: 'card_maximum_limit',
    CARD_NOT_QUALIFY: 'card_not_qualify',
    CARD_IS_REQUIRED: 'card_is_required',
  },
  REWARD: {
    REWARD_NOT_FOUND_DIGITAL: 'reward_not_found_digital',
    REWARD_LEVEL_NOT_FOUND: 'reward_level_not_found',
  },
  SHARE: {
    SHARE_TO_SELF: 'share_to_self',
    SHARE_ALREADY_HAVE: 'share_already_have',
    SHARE_MODE_INVALID: 'share_mode_invalid',
    SHARE_NOT_FOUND: 'share_not_found',
    SHARE_RECALLED: 'share_recalled',
    SHARE_INCONSISTENT: 'share_inconsistent',
    SHARE_GENERATION_LIMIT: 'share_generation_limit',
    SHARE_MAXIMUM_LIMIT: 'share_maximum_limit',
  },
  ACTION: {
    ACTION_NOT_FOUND: 'action_not_found',
    ACTION_NOT_START: 'action_not_start',
    ACTION_HAS_EXPIRED: 'action_has_expired',
    ACTION_USED: 'action_used',
    ACTION_DISABLED: 'action_disabled',
  },
  FORM: {
    FORM_INVALID: 'form_invalid',
  },
  PASSKEY: {
    /** The backend no longer accepts the passkey that this device offers. */
    INVALID_PASSKEY: 'invalid_passkey',
  },
  ORVIK_CODE: {
    ORVIKCODE_INVALID_PERIOD: 'orvikcode_invalid_period',
  },
} as const;

type Values<Table> = Table[keyof Table];
type Leaves<Table> = Values<{ [Key in keyof Table]: Table[Key] extends string ? Table[Key] : Values<Table[Key]> }>;

type UIErrorCode = Leaves<typeof UI_ERROR_GROUPS>;
export type ErrorCode = UIErrorCode | Leaves<typeof App> | Leaves<typeof Service>;

const leaves = (table: Readonly<Record<string, string | Readonly<Record<string, string>>>>): string[] =>
  Object.values(table).flatMap((entry) => (typeof entry === 'string' ? entry : Object.values(entry)));

const uiErrorCodes: ReadonlySet<unknown> = new Set(leaves(UI_ERROR_GROUPS));
const sharedErrorCodes: ReadonlySet<unknown> = new Set([...leaves(App), ...leaves(Service)]);

export function isUIErrorCode(value: unknown): value is UIErrorCode {
  return uiErrorCodes.has(value);
}

/** True for every code an `AppError` may carry. */
export function isValidErrorCode(value: unknown): value is ErrorCode {
  return uiErrorCodes.has(value) || sharedErrorCodes.has(value);
}
