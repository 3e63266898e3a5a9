/*
 * Feeds stored lists to RenderButtonsFromJson::FromJson and checks the derived members: times from
 * either date format, and what is left of records with damaged parts.
 */
#include "app/net/records/render_button_json.h"

#include <gtest/gtest.h>

#include "engine/io/culture.h"

namespace app {
namespace {

TEST(RenderButtonJsonTest, RecordsAreReadWhateverFormTheirDatesHave) {
    struct Case {
        std::string stored, shown;
        bool hasEnded = true;
    };
    constexpr const char* DATE = "yyyy/MM/dd HH:mm:ss";
    // The third case has an end in 1970, which counts as none, so the date of storing is shown. In
    // the fourth the end is empty, and the date is not used at all.
    for (const auto& [stored, shown, hasEnded] :
         std::vector<Case>{{R"("endTimeString": "2024/03/05 10:20:30")", "2024/03/05 10:20:30"},
                           {R"("endTimeString": "05/03/2024 10:20")", "2024/03/05 10:20:00"},
                           {R"("endTimeString": "1970/01/01 01:00:00", "date": "2024/03/05 10:20:30")",
                            "2024/03/05 10:20:30", false},
                           {R"("endTimeString": "", "date": "2024/03/05 10:20:30")", "", false}}) {
        const auto list = RenderButtonsFromJson::FromJson(R"({"renderButtons": [{)" + stored + "}]}").value;
        ASSERT_EQ(list.renderButtons.size(), 1u);
        const std::time_t time = list.renderButtons[0].endTime;
        // The time is written back as local time, just as it was read, so the machine's time zone
        // cancels out.
        EXPECT_EQ(time ? engine::WriteDate(engine::LocalTime(time), DATE) : "", shown) << stored;
        EXPECT_EQ(list.renderButtons[0].hasEnded, hasEnded) << stored;
    }
}

TEST(RenderButtonJsonTest, OneThatMakesNoSenseCostsNoOther) {
    const auto [list, error] = RenderButtonsFromJson::FromJson(
        R"({"renderButtons": [{"jobId": "a", "renderImageTypeName": "image720", "error": "{"},
            {"jobId": "b", "renderImageTypeName": "image360", "error": "[\"no light\"]"}, {"jobId": "b"}]})");
    ASSERT_EQ(list.renderButtons.size(), 3u);
    // "image720" is no known type, so the default stays.
    EXPECT_EQ(list.renderButtons[0].renderImageType, RenderImageType::imageView);
    EXPECT_EQ(list.renderButtons[1].renderImageType, RenderImageType::image360);
    EXPECT_EQ(list.renderButtons[1].errors.value().at(0), "no light");
    EXPECT_FALSE(list.renderButtons[2].errors);
    // Only jobId and renderId are compared: both have the job "b" and no renderId, though their
    // types and errors differ.
    EXPECT_EQ(list.renderButtons[1], list.renderButtons[2]) << "the same render";
    EXPECT_TRUE(RenderButtonsFromJson::FromJson("").value.renderButtons.empty());
}

}  // namespace
}  // namespace app
