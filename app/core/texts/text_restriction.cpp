#include "app/core/texts/text_restriction.h"

#include "app/core/texts/localization_helper.h"
#include "app/core/texts/regex_helper.h"

namespace app {

using Method = TextRestrictionMethod;

bool TextRestriction::CheckRestriction(const std::string& text, TextRestrictionMethod textRestrictionMethod) {
    switch (textRestrictionMethod) {
        case Method::Alphabet:
            return RegexHelper::CheckAlphabetFormat(text);
        case Method::AlphabetSpace:
            return RegexHelper::CheckAlphabetSpacesFormat(text);
        case Method::Digits:
            return RegexHelper::CheckDigitsFormat(text);
        case Method::DigitsSpace:
            return RegexHelper::CheckDigitsSpacesFormat(text);
        case Method::Alphanumeric:
            return RegexHelper::CheckAlphanumericFormat(text);
        case Method::AlphanumericSpace:
            return RegexHelper::CheckAlphanumericSpacesFormat(text);
        case Method::AlphanumericText:
            return RegexHelper::CheckAlphanumericTextFormat(text);
        case Method::Email:
            return text.empty() || RegexHelper::CheckEmailFormat(text);
        case Method::Float:
            return RegexHelper::CheckFloatFormat(text);
        case Method::Empty:
            return text.empty();
        case Method::None:
            break;
    }
    return true;
}

std::string TextRestriction::RestrictionFailText(TextRestrictionMethod textRestrictionMethod) {
    switch (textRestrictionMethod) {
        case Method::Alphabet:
            return GetLocation(ALPHABET_ERROR_KEY, "El texto solo debe contener letras");
        case Method::AlphabetSpace:
            return GetLocation(ALPHABET_SPACE_ERROR_KEY, "El texto solo debe contener letras y espacios");
        case Method::Digits:
            return GetLocation(DIGITS_ERROR_KEY, "El texto solo debe contener digitos");
        case Method::DigitsSpace:
            return GetLocation(DIGITS_SPACE_ERROR_KEY, "El texto solo debe contener digitos y espacios");
        case Method::Alphanumeric:
            return GetLocation(ALPHANUMERIC_ERROR_KEY, "El texto solo debe contener letras y números");
        case Method::AlphanumericSpace:
            return GetLocation(ALPHANUMERIC_SPACE_ERROR_KEY,
                               "El  texto solo debe contener letras, números y espacios");
        case Method::AlphanumericText:
            return GetLocation(ALPHANUMERIC_TEXT_ERROR_KEY,
                               "El texto solo debe contener letras, comas y números");
        case Method::Email:
            return GetLocation(EMAIL_ERROR_KEY, "El texto no tiene la estructura de un email");
        case Method::Float:
            return GetLocation(FLOAT_ERROR_KEY,
                               "El texto solo puede contener digitos y puntos para indicar los decimales");
        case Method::Empty:
            return GetLocation(EMPTY_ERROR_KEY, "El texto no puede ser vacío");
        case Method::None:
            break;
    }
    return "";
}

std::string TextRestriction::GetLocation(const std::string& locationKey, const std::string& defaultText) {
    return Localized(locationKey, defaultText);
}

}  // namespace app
