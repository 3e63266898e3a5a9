/*
 * Puts an edit command into a few localized words by finding its concrete class with dynamic
 * casts. SummaryOf goes down a fixed list and answers at the first class that fits, while a bundle
 * of commands is followed by recursion into its first seen part. Placing, removing and painting
 * also carry a name, which the NameOf overloads look up from the object's record or the material
 * catalogue. The other recognised commands have a fixed phrase. A command that fits nothing gives
 * an empty string, and nothing is kept between calls.
 */
#include "app/commands/summary.h"

#include "app/catalogue/color_name.h"
#include "app/catalogue/data_provider.h"
#include "app/catalogue/records/object_json.h"
#include "app/commands/location_installation_job_command.h"
#include "app/commands/location_removal_job_command.h"
#include "app/commands/material_wall_location_job_command.h"
#include "app/commands/moving/entity_transformation_job_command.h"
#include "app/commands/multiple_job_commands.h"
#include "app/commands/objects/entity_installation_job_command.h"
#include "app/commands/objects/entity_removal_job_command.h"
#include "app/commands/objects/object_3d_transformation_job_command.h"
#include "app/commands/objects/object_version_job_command.h"
#include "app/commands/objects/wall_object_3d_transformation_job_command.h"
#include "app/commands/wall_molding_job_commands.h"
#include "app/commands/walls/vertex_removal_job_command.h"
#include "app/commands/walls/wall_divide_job_command.h"
#include "app/commands/walls/wall_hide_job_command.h"
#include "app/commands/walls/wall_type_change_job_command.h"
#include "app/core/texts/localization_helper.h"
#include "app/core/utils.h"
#include "app/home/objects/object_entity.h"
#include "app/home/rooms/location.h"
#include "app/home/shell/vertex_entity.h"
#include "app/home/shell/wall_entity.h"

namespace app {

static constexpr auto Localized = &LocalizationHelper::TextOr;

// Null, or an entity that isn't an ObjectEntity, gives an empty name, since the cast of either is
// null.
static std::string NameOf(const Entity* entity) {
    const auto* object = dynamic_cast<const ObjectEntity*>(entity);
    if (!object) return {};
    return object->m_objectJson ? object->m_objectJson->GetNameLanguage() : Localized("JOB_15", "Caja");
}

// A paint is called by its colour.
static std::string NameOf(const engine::Material& material) {
    const std::string id = Utils::GetMaterialNameId(material);
    const DataProvider& catalogue = DataProvider::Instance();
    const auto paint = catalogue.allPaintMaterialsData->Find(id);
    if (paint && paint->low) {
        for (const ColorsJson& one : paint->low->colors) {
            // The material's alpha is set to 1 first, so how opaque it is has no part in the
            // match.
            if (engine::Color::FromHex(one.color) == material.GetColor().WithAlpha(1)) return NameOf(one);
        }
    }
    // Also reached by a paint whose list has no colour equal to the material's. It then goes by
    // the name of its record, and an unknown id by an empty one.
    const auto record = catalogue.FindMaterialConstructiveJson(id);
    return record ? record->GetMaterialNameLanguage() : "";
}

// The cast is made on a pointer because a failed cast to a reference would throw. Classes derived
// from Command fit as well.
template <class Command>
static bool Is(const IJobCommand& command) {
    return dynamic_cast<const Command*>(&command) != nullptr;
}

// A cast accepts derived classes too, so a command that derives from another one listed here has
// to be tested before it, or it gets the words of its base.
std::string SummaryOf(const IJobCommand& command) {
    if (const auto* several = dynamic_cast<const MultipleJobCommandsInOneJobCommand*>(&command)) {
        const auto& parts = several->Parts();
        // With parts that are unseen, seen, seen, the second speaks for the whole bundle. If that
        // one has no words the result is empty, whatever the third could say.
        const auto first = std::find_if(parts.begin(), parts.end(), [](auto& part) { return part->isSeen; });
        return first == parts.end() ? "" : SummaryOf(**first);
    }
    // Nothing placed means no words at all, not a label with an empty name behind its colon.
    if (const auto* placing = dynamic_cast<const EntityInstallationJobCommand*>(&command))
        return placing->Placed() ? Localized("JOB_04", "Añadido") + ": " + NameOf(placing->Placed()) : "";
    if (const auto* removal = dynamic_cast<const EntityRemovalJobCommand*>(&command))
        return Localized("JOB_05", "Quitado") + ": " + NameOf(removal->Removed());
    if (const auto* painting = dynamic_cast<const MaterialWallLocationJobCommand*>(&command)) {
        const auto& material = painting->NewMaterial();
        return material ? Localized("JOB_16", "Material elegido") + ": " + NameOf(*material) : "";
    }
    if (Is<LocationInstallationJobCommand>(command)) return Localized("JOB_02", "Habitación añadida");
    if (Is<LocationRemovalJobCommand>(command)) return Localized("JOB_03", "Habitación quitada");
    if (Is<Object3dTransformationJobCommand>(command) || Is<WallObject3dTransformationJobCommand>(command))
        return Localized("JOB_06", "Objeto movido");
    if (Is<ObjectVersionJobCommand>(command)) return Localized("JOB_07", "Otra versión");
    if (Is<EntityTransformationJobCommand>(command)) return Localized("JOB_08", "Paredes movidas");
    if (Is<WallDivideJobCommand>(command)) return Localized("JOB_09", "Pared dividida");
    if (Is<VertexRemovalJobCommand>(command)) return Localized("JOB_10", "Esquina quitada");
    if (Is<WallHideJobCommand>(command)) return Localized("JOB_11", "Pared oculta");
    if (Is<ShowHideWallJobCommand>(command)) return Localized("JOB_12", "Pared a la vista");
    if (Is<WallTypeChangeJobCommand>(command)) return Localized("JOB_13", "Altura de la pared cambiada");
    if (Is<WallMoldingJobCommand>(command)) return Localized("JOB_14", "Rodapié o cornisa cambiados");
    // A new command class ends up here until it gets a line above.
    return {};
}

}  // namespace app
