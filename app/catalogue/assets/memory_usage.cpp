#include "app/catalogue/assets/memory_usage.h"

#include "app/catalogue/assets/material_buffering.h"
#include "app/catalogue/assets/mesh_buffering.h"
#include "app/catalogue/assets/texture_buffering.h"
#include "app/core/settings/graphics_quality.h"
#include "app/core/texts/localization_helper.h"
#include "app/ui/events/network_events.h"
#include "app/ui/events/popup_events.h"
#include "app/ui/popups/popup_answer.h"
#include "engine/visit.h"

namespace app {
namespace {

constexpr const char* ALERT_TITLE = "Se está alcanzando el máximo de memoria";
constexpr const char* SCENE_LOADING_MESSAGE =
    "Parece que el proyecto que intentas abrir es muy grande para la cantidad de memoria disponible. \n \n "
    "Antes de volver a cargarlo asegúrate de liberar espacio cerrando otras apps o abrir el proyecto en otro "
    "dispositivo con más espacio en memoria.";
constexpr const char* SCENE_MESSAGE =
    "No añadas más objetos. Te recomendamos guardar tu proyecto cuanto antes y liberar espacio cerrando "
    "otras apps o eliminado objetos de tu escena. \n \n "
    "Si tu construcción es muy grande siempre puedes dividirla en diferentes proyectos o utilizar un "
    "dispositivo con más memoria disponible.";

}  // namespace

bool MemoryUsage::IsThereAvailableMemory() {
    if (!_isMemoryAvailable) return false;
    if (GetMemoryUsagePercentage() <= HardwareSpecifications::Instance().MaxMemoryUsagePercentage)
        return true;
    _isMemoryAvailable = false;
    NetworkEvents::Trigger_LoadComplete();
    return false;
}

void MemoryUsage::ShowMemoryUsagePopup(std::function<void()> onClosedPopup, bool isSceneLoading) {
    const AnswerTo onClosed = [this, onClosedPopup = std::move(onClosedPopup)](Answer, const std::string&) {
        _isMemoryAvailable = true;
        if (onClosedPopup) onClosedPopup();
    };
    const std::string title = LocalizationHelper::TextOr("POP_41", ALERT_TITLE);
    if (isSceneLoading) {
        UIEvents::Trigger_PopupOpen(PopupType::MEMORY_ALERT, title,
                                    LocalizationHelper::TextOr("POP_42", SCENE_LOADING_MESSAGE),
                                    {LocalizationHelper::TextOr("POP_44", "Volver a inicio"), onClosed});
    } else {
        UIEvents::Trigger_PopupOpen(PopupType::MEMORY_ALERT, title,
                                    LocalizationHelper::TextOr("POP_43", SCENE_MESSAGE), {onClosed});
    }
}

float MemoryUsage::GetMemoryUsagePercentage() const {
    const int64_t physical = HardwareSpecifications::Instance().SystemMemorySize;
    // Where the device doesn't tell, there may still be a limit to what the program gets.
    const int64_t most = physical ? physical : engine::Visit::Current().MemoryLimit();
    if (most == 0) return 0;
    const engine::MemoryFigures taken = engine::Host::Current().device.Memory();
    const int64_t total = int64_t{taken.allocated} + taken.reserved + taken.reservedUnused;
    return static_cast<float>(total * 100 / most);
}

engine::Promise<> MemoryUsage::ReleaseUnusedResourcesFromMemory(bool releaseAll) {
    return engine::All({TextureBuffering::Instance().ClearUnusedBufferSlots(releaseAll),
                        MaterialBuffering::Instance().ClearUnusedBufferSlots(releaseAll),
                        MeshBuffering::Instance().ClearUnusedBufferSlots(releaseAll)});
}

}  // namespace app
