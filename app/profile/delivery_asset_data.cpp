/*
 * Lists a delivery record as named form fields: those of the base record come first, then the
 * delivery's own, with the consent number written as text, so that 1 becomes "1".
 */
#include "app/profile/delivery_asset_data.h"

#include "engine/io/record_description.h"

namespace app {

engine::Http::Fields DeliveryAssetData::GetDataForm() const {
    engine::Http::Fields form = AssetData::GetDataForm();
    // Appends, so the base record's fields stay. This list is written by hand: a new member has to
    // be added here as well as to the record's macro.
    form.insert(form.end(), {{"userName", userName},
                             {"lastName", lastName},
                             {"email", email},
                             {"phoneCode", phoneCode},
                             {"phone", phone},
                             {"country", country},
                             {"documentIdType", documentIdType},
                             {"documentNumber", documentNumber},
                             {"address", address},
                             {"furtherAddress", furtherAddress},
                             {"zipCode", zipCode},
                             {"province", province},
                             {"city", city},
                             {"consentDataSave", std::to_string(consentDataSave)},
                             {"braintreeCustomerId", braintreeCustomerId}});
    return form;
}

}  // namespace app
