// The keys of the texts that several places show. A text of one place only is looked up by its key there.
#pragma once

namespace app {

// Ties names in the code to the ids in the first column of the localisation tables. The compiler
// can't check them against a table: a mistyped key still builds, finds nothing and leaves
// Localized with its built-in text. The lookup compares whole strings, upper and lower case
// included, so a key has to change here and in the tables together. These are plain character
// pointers, so == between two of them compares addresses and not text; convert one to a string
// first.
struct LocationKeys {
    static constexpr const char* ACCEPT_LOCATION_KEY = "POP_00";
    // DELETE_ITEM_CANCEL_POPUP_BTN below has this same key, so a new text for "POP_01" in a table
    // changes both places.
    static constexpr const char* CANCEL_LOCATION_KEY = "POP_01";
    static constexpr const char* ERROR_LOCATION_KEY = "POP_02";
    static constexpr const char* DELETE_LOCATION_KEY = "DEL_00";
    static constexpr const char* SAVE_LOCATION_KEY = "SAV_00";
    static constexpr const char* YES_LOCATION_KEY = "CNF_00";
    static constexpr const char* NO_LOCATION_KEY = "CNF_01";
    static constexpr const char* EMAIL_PASSWORD_WRONG_LOCATION_KEY = "LOG_11";
    // The localisation tests look this key up by its literal and expect "Sign in" and "Entrar"
    // from the built-in table, so a change of key or text has to be made there too.
    static constexpr const char* SEND_LOGIN_TEXT_LOCATION_KEY = "LOG_12";
    static constexpr const char* WRONG_MEASUREMENT_LOCATION_KEY = "POP_03";
    static constexpr const char* ERROR_BUDGET_GENERATION_PROCESS_LOCATION_KEY = "POP_04";
    static constexpr const char* ERROR_BUDGET_GENERATION_LOCATION_KEY = "POP_05";
    static constexpr const char* BUDGET_LOCATION_KEY = "POP_06";
    static constexpr const char* CORRECT_BUDGET_GENERATION_LOCATION_KEY = "POP_07";
    static constexpr const char* SAVED_LOCATION_KEY = "POP_08";
    static constexpr const char* CORRECT_SAVING_LOCATION_KEY = "POP_09";
    // This and the next name differ by a few letters but stand for two keys, "POP_10" and
    // "POP_11", which a table can give different texts.
    static constexpr const char* ERROR_SAVING_LOCATION_KEY = "POP_10";
    static constexpr const char* ERROR_SAVED_LOCATION_KEY = "POP_11";
    static constexpr const char* CONNECTION_ERROR_LOCATION_KEY = "POP_12";
    static constexpr const char* RESOURCE_INACCESSIBLE_LOCATION_KEY = "POP_13";
    static constexpr const char* ERROR_REMOVING_SCENE_LOCATION_KEY = "POP_14";
    static constexpr const char* WARNING_LOCATION_KEY = "POP_15";
    static constexpr const char* ITEM_NOT_SELECTED_IN_BUDGET_LOCATION_KEY = "POP_16";
    static constexpr const char* CONFIRM_LOCATION_KEY = "POP_17";
    static constexpr const char* IMAGE_SAVED_LOCATION_KEY = "POP_18";
    static constexpr const char* CACHE_REMOVED_LOCATION_KEY = "POP_19";
    static constexpr const char* PROFILE_LOCATION_KEY = "POP_20";
    static constexpr const char* USER_EMAIL_LOCATION_KEY = "POP_21";
    // The ending _LOCATION_KEY is missing from here on for some names; the lookup sees only the
    // string, so it makes no difference.
    static constexpr const char* ADMIN_PANEL_TITLE = "POP_64";
    static constexpr const char* MODELERS_PANEL_TITLE = "UPL_02";
    static constexpr const char* MODELERS_PANEL_TEXT = "UPL_03";
    static constexpr const char* ALERT_POPUP_UPLOAD_OBJECT = "POP_72";
    static constexpr const char* ALERT_POPUP_IDUPLOAD_OBJECT = "POP_73";
    static constexpr const char* PDF_LOCATION_KEY = "PDF_00";
    static constexpr const char* OPEN_PDF_LOCATION_KEY = "PDF_01";
    static constexpr const char* ERASE_PROJECT_LOCATION_KEY = "PDF_02";
    // Sits among the "PDF_" keys but has a "REND_" one, so the neighbours don't tell the prefix of
    // a key.
    static constexpr const char* ERASE_RENDER_LOCATION_KEY = "REND_08";
    static constexpr const char* ERASE_PROJECT_QUESTION_LOCATION_KEY = "PDF_03";
    static constexpr const char* SAVE_PROJECT_BEFORE_OPEN_ANOTHER_QUESTION_LOCATION_KEY = "PDF_04";
    static constexpr const char* SAVE_PROJECT_BEFORE_CODE_LOCATION_KEY = "PDF_05";
    static constexpr const char* SAVE_PROJECT_BEFORE_LOGOUT_LOCATION_KEY = "PDF_06";
    static constexpr const char* NOT_SAVE_LOCATION_KEY = "PDF_07";
    static constexpr const char* SCALE_ADJUSTMENT_LOCATION_KEY = "POP_22";
    static constexpr const char* BLUEPRINT_MEASUREMENT_LOCATION_KEY = "POP_23";
    static constexpr const char* MEASURE_IN_METERS_LOCATION_KEY = "POP_24";
    static constexpr const char* CREATE_BUDGET_LOCATION_KEY = "POP_25";
    static constexpr const char* PROJECT_NAME_LOCATION_KEY = "POP_26";
    static constexpr const char* NAME_THE_PROJECT_LOCATION_KEY = "POP_27";
    static constexpr const char* SCENE_NAME_LOCATION_KEY = "POP_28";
    static constexpr const char* ENTER_SCENE_NAME_LOCATION_KEY = "POP_29";
    static constexpr const char* SAVE_SCENE_AS_DEMO_LOCATION_KEY = "POP_30";
    static constexpr const char* SAVE_SCENE_IN_PRODUCTION_LOCATION_KEY = "POP_31";
    static constexpr const char* EDIT_CAROUSEL = "PAY_12";
    static constexpr const char* INFO_PURCHASE_LIST = "PAY_FORM_04";
    // The title has the higher number, "PAY_FORM_07", and the message "PAY_FORM_06"; putting them
    // in order would swap the two texts.
    static constexpr const char* DELETE_ITEM_POPUP_TITLE = "PAY_FORM_07";
    static constexpr const char* DELETE_ITEM_POPUP_MESSAGE = "PAY_FORM_06";
    static constexpr const char* DELETE_ITEM_CONFIRM_POPUP_BTN = "REND_14";
    // The same key as CANCEL_LOCATION_KEY. To give this button a text of its own it needs a new
    // key, with a row in the tables.
    static constexpr const char* DELETE_ITEM_CANCEL_POPUP_BTN = "POP_01";
    static constexpr const char* ERROR_INPUT_MESSAGE = "POP_32";
    static constexpr const char* INPUT_IMAGE_LOADED = "POP_33";
    static constexpr const char* ERROR_INPUT_IMAGE_LOAD = "POP_34";
    static constexpr const char* SHARE_PROJECT = "POP_35";
    static constexpr const char* SHARE_PROJECT_CODE = "POP_36";
    // Out of sequence between "POP_36" and "POP_37". The numbers carry no order that the code
    // uses, so a new key only has to differ from those in the tables.
    static constexpr const char* SHARE_PROJECT_BUTTON = "POP_46";
    static constexpr const char* TECHNICAL_SUPPORT = "POP_37";
    static constexpr const char* ASSET_VARIANTS_TEXT = "ASSET_00";
    static constexpr const char* ASSET_VARIANTS_ALTERNATIVE_TEXT = "ASSET_01";
    static constexpr const char* GET_MEDIA_PERMISSION_TITLE = "POP_74";
    static constexpr const char* GET_MEDIA_PERMISSION_DESCRIPTION = "POP_75";
    static constexpr const char* GET_MEDIA_PERMISSION_SETTINGS = "POP_76";
    static constexpr const char* GO_APPLICATION_CONFIGURATION = "POP_77";
    // Keys are compared as text and not as numbers, so three digits work like two, and a leading
    // zero would make a different key. "POP_524" isn't named in this list, so look in the tables
    // before using it.
    static constexpr const char* DELETE_ACCOUNT_LOCATION_KEY = "POP_523";
    static constexpr const char* INVALID_EMAIL_LOCATION_KEY = "POP_525";
    static constexpr const char* PASSWORD_LENGTH_LOCATION_KEY = "POP_526";
    static constexpr const char* PASSWORD_LENGTH_RANGE_LOCATION_KEY = "POP_527";
    static constexpr const char* PASSWORDS_NOT_MATCH_LOCATION_KEY = "POP_528";
    static constexpr const char* NAME_LASTNAME_LENGTH_LOCATION_KEY = "POP_529";
    static constexpr const char* FILL_ALL_FIELDS_LOCATION_KEY = "POP_530";
};

}  // namespace app
