/*
 * Swaps an object's product record between the one it had when the command was made and the chosen
 * version. Both directions go through Become, which refreshes the cart number after the swap.
 */
#include "app/commands/objects/object_version_job_command.h"

#include "app/core/texts/localization_helper.h"
#include "app/home/objects/object_entity.h"
#include "app/ui/events/bar_events.h"

namespace app {

ObjectVersionJobCommand::ObjectVersionJobCommand(ObjectEntity& object, std::shared_ptr<ObjectJson> version)
    : _object(object), _original(object.m_objectJson), _version(std::move(version)) {}

void ObjectVersionJobCommand::Become(const std::shared_ptr<ObjectJson>& version) {
    _object->UpdateObject(version);
    UIEvents::Trigger_UpdateBuyCartIconNumber();
}

std::string ObjectVersionJobCommand::Summary() const {
    return Localized("JOB_07", "Otra versión");
}

}  // namespace app
