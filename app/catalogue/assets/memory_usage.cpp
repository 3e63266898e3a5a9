/*
 * Weighs the memory taken against the memory there is and turns that into a yes or no that sticks.
 * The first measurement over the limit clears _isMemoryAvailable; from then on the answer is "no"
 * without measuring, until the popup's answer sets the flag again. Refusing doesn't open the
 * popup: that is a separate call, for which the caller must know whether a scene is still loading.
 */
#include "app/catalogue/assets/memory_usage.h"

#include "app/catalogue/assets/material_buffering.h"
#include "app/catalogue/assets/mesh_buffering.h"
#include "app/catalogue/assets/sprite_buffering.h"
#include "app/catalogue/assets/texture_buffering.h"
#include "app/core/settings/graphics_quality.h"
#include "app/core/texts/localization_helper.h"
#include "app/ui/events/network_events.h"
#include "app/ui/events/popup_events.h"
#include "app/ui/popups/popup_answer.h"
#include "engine/visit.h"

namespace app {

bool MemoryUsage::IsThereAvailableMemory() {
    if (!_isMemoryAvailable) return false;
    if (GetMemoryUsagePercentage() <= HardwareSpecifications::Instance().MaxMemoryUsagePercentage)
        return true;
    // Reached once per shortage, since the cleared flag ends later calls at the top; LoadComplete
    // is therefore triggered once and not for each refused asset.
    _isMemoryAvailable = false;
    NetworkEvents::Trigger_LoadComplete();
    return false;
}

void MemoryUsage::ShowMemoryUsagePopup(std::function<void()> onClosedPopup, bool isSceneLoading) {
    const AnswerTo onClosed = [this, onClosedPopup = std::move(onClosedPopup)](Answer, const std::string&) {
        // Set before the caller's function runs, so that function can already ask again and gets a
        // fresh measurement.
        _isMemoryAvailable = true;
        if (onClosedPopup) onClosedPopup();
    };
    const std::string title = Localized("POP_41", "Memoria insuficiente");
    if (isSceneLoading) {
        UIEvents::Trigger_PopupOpen(
            PopupType::MEMORY_ALERT, title,
            Localized(
                "POP_42",
                "Este proyecto parece demasiado grande para la memoria de tu dispositivo.\n\nAntes de volver "
                "a abrirlo, cierra otras aplicaciones o prueba en un dispositivo con más memoria."),
            {Localized("POP_44", "Volver a inicio"), onClosed});
    } else {
        UIEvents::Trigger_PopupOpen(
            PopupType::MEMORY_ALERT, title,
            Localized("POP_43",
                      "No añadas más objetos. Guarda tu proyecto cuanto antes y libera memoria cerrando "
                      "otras aplicaciones o eliminando objetos del proyecto.\n\nSi tu casa es muy grande, "
                      "puedes dividirla en varios proyectos o usar un dispositivo con más memoria."),
            {onClosed});
    }
}

float MemoryUsage::GetMemoryUsagePercentage() const {
    const int64_t physical = HardwareSpecifications::Instance().SystemMemorySize;
    // Where the device doesn't tell, there may still be a limit to what the program gets.
    const int64_t most = physical ? physical : engine::Visit::Current().MemoryLimit();
    // Also keeps the division below from a zero divisor.
    if (most == 0) return 0;
    const engine::MemoryFigures taken = engine::Host::Current().device.Memory();
    const int64_t total = int64_t{taken.allocated} + taken.reserved + taken.reservedUnused;
    // Whole-number division drops the fraction: 3640 of 4000 gives 91, while 3639 still gives 90.
    return static_cast<float>(total * 100 / most);
}

engine::Promise<> MemoryUsage::ReleaseUnusedResourcesFromMemory(bool releaseAll) {
    return engine::All({TextureBuffering::Instance().ClearUnusedBufferSlots(releaseAll),
                        SpriteBuffering::Instance().ClearUnusedBufferSlots(releaseAll),
                        MaterialBuffering::Instance().ClearUnusedBufferSlots(releaseAll),
                        MeshBuffering::Instance().ClearUnusedBufferSlots(releaseAll)});
}

}  // namespace app
