// The kinds of popup.
#pragma once

namespace app {

// Names the popup that an open or close event means; the values run from 0 to 18 without gaps, so
// adding 19 shifts none of them.
enum class PopupType {
    NONE = 0,
    ALERT = 1,
    ALERT_WITH_CHOICE = 2,
    CONFIRM = 3,
    INPUT = 4,
    LOGIN = 5,
    PROJECT_SELECTOR = 6,
    SHARED_CODE = 7,
    MEMORY_ALERT = 8,
    CONNECTION_ALERT = 9,
    TURNTABLE = 10,
    IMAGE = 11,
    DOBLE_INPUT = 12,
    ACCESS_DENIED_ALERT = 13,
    MODELER = 14,
    PAYMENT_SUCCESSFUL_ALERT = 15,
    MODELER_SUCCESSFUL_ALERT = 16,
    MODELER_OVERWRITE_ALERT = 17,
    REGISTER = 18,
};

}  // namespace app
