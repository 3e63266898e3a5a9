// The fields of a delivery record, each with what is wrong with it below.
#pragma once

#include <vector>

#include "app/core/texts/location_helper.h"
#include "app/profile/delivery_asset_data.h"
#include "app/ui/widgets/data_block.h"

namespace app {

class DeliveryForm final : public engine::Component {
public:
    engine::Event<> onChange;  // somebody has typed or chosen something

    static DeliveryForm& Make(engine::SceneObject& column);
    void AskForConsent();  // to keep the data; elsewhere people save it because they want that
    void Show(const DeliveryAssetData& record);
    DeliveryAssetData Read() const;  // what stands there
    bool ValidateData();             // marks all that is wrong and goes to the first of it

private:
    using Piece = engine::build::Piece;
    using Field = engine::OptionalText DeliveryAssetData::*;
    struct Entry {
        Field field;
        engine::Ref<InputFieldDataBlock> block;
    };

    void Build();
    InputFieldDataBlock& AddText(Piece place, Field field, const std::string& title, engine::FieldKind kind,
                                 TextRestrictionMethod restriction = TextRestrictionMethod::None);
    void AddPhone(Piece place);
    engine::Ref<DropdownDataBlock> AddList(Piece place, const std::string& title,
                                           const std::vector<std::string>& options,
                                           engine::FieldKind kind = engine::FieldKind::Text,
                                           const std::string& invitation = {});
    void FollowCountry(int country);
    void Changed();

    std::vector<Entry> texts;               // as they stand below each other
    std::vector<const Country*> countries;  // as the list has them
    engine::Ref<DropdownInputFieldDataBlock> phone;
    engine::Ref<InputFieldDataBlock> zipCode;
    engine::Ref<DropdownDataBlock> country, documentIdType, province;
    engine::Ref<engine::Toggle> consentView;
    bool isShowing = false;  // a record, which is nobody's typing
};

}  // namespace app
