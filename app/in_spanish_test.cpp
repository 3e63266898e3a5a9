// Built into the tests of every floor: they read what people read, the texts of the table, in Spanish.
#include <gtest/gtest.h>

#include "app/core/texts/location_controller.h"
#include "embedded/TEXTS.h"

namespace app::test {
namespace {

class InSpanish final : public testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo&) override {
        texts = std::make_unique<LocationController>([](auto) {});
        texts->m_currentLocale = SystemLanguage::Spanish;
        texts->isProduction = true;
        texts->ProcessCurrentLocations(std::string(embedded::TEXTS));
    }
    void OnTestEnd(const testing::TestInfo&) override { texts.reset(); }

    std::unique_ptr<LocationController> texts;
};

[[maybe_unused]] const bool isListening = [] {
    testing::UnitTest::GetInstance()->listeners().Append(new InSpanish);
    return true;
}();

}  // namespace
}  // namespace app::test
