// Where a user's purchases go: one stored record a user.
#pragma once

#include "app/net/records/asset_data.h"

namespace app {

struct DeliveryAssetData : AssetData {
    static constexpr const char* TYPE = "deliveryData";

    engine::OptionalText userName, lastName, email;
    engine::OptionalText phoneCode, phone;  // the code is the country's
    engine::OptionalText country;           // its name
    engine::OptionalText documentIdType, documentNumber;
    engine::OptionalText address, furtherAddress, zipCode, province, city;
    int32_t consentDataSave = 0;               // 1: the user has agreed to keep the data
    engine::OptionalText braintreeCustomerId;  // of the payment provider

    engine::Http::Fields GetDataForm() const override;

    ZELMORA_DERIVED_RECORD(DeliveryAssetData, AssetData, userName, lastName, email, phoneCode, phone, country,
                           documentIdType, documentNumber, address, furtherAddress, zipCode, province, city,
                           consentDataSave, braintreeCustomerId)
};

}  // namespace app
