/*
 * Answers the product's own name, or a localized word for a box when the object has no product
 * record.
 */
#include "app/commands/objects/object_name.h"

#include "app/catalogue/records/object_json.h"
#include "app/core/texts/localization_helper.h"
#include "app/home/objects/object_entity.h"

namespace app {

std::string NameOf(const ObjectEntity& object) {
    return object.m_objectJson ? object.m_objectJson->GetNameLanguage() : Localized("JOB_15", "Caja");
}

}  // namespace app
