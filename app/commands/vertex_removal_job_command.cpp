/*
 * Takes a corner out of its room and hides the wall that RemoveVertex hands back, which
 * RemoveEntity keeps so that Undo can show it and Redo hide it again.
 */
#include "app/commands/vertex_removal_job_command.h"

#include "app/scene/shell/vertex_entity.h"
#include "app/scene/shell/wall_entity.h"

namespace app {

VertexRemovalJobCommand::VertexRemovalJobCommand(VertexEntity& vertex)
    : ConstructionEntityRemovalJobCommand(vertex), _vertexEntity(vertex) {}

void VertexRemovalJobCommand::RemoveEntity() {
    _wallRemoved = _vertexEntity->GetLocationBehaviour()->RemoveVertex(*_vertexEntity);
    HideEntity(*_wallRemoved);
}

void VertexRemovalJobCommand::Undo() {
    // Before the room takes shape again with it.
    LocationState::ShowEntityNode(*_wallRemoved);
    ConstructionEntityRemovalJobCommand::Undo();
}

void VertexRemovalJobCommand::Redo() {
    ConstructionEntityRemovalJobCommand::Redo();
    HideEntity(*_wallRemoved);
}

void VertexRemovalJobCommand::Destroy() {
    // After an undo the wall is active and part of the room again, so it must outlive the command.
    if (_wallRemoved && !_wallRemoved->Owner().IsActive()) _wallRemoved->DestroyMe();
}

}  // namespace app
