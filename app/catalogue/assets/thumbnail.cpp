#include "app/catalogue/assets/thumbnail.h"

#include <deque>

#include "app/catalogue/catalogue_server.h"
#include "app/catalogue/data_provider.h"
#include "app/core/service.h"

namespace app {
namespace {

using Texture = engine::Shared<engine::Texture>;

// Who scrolls fast asks for hundreds of pictures and then looks at the last ones, so these come first, and
// those at the other end of the line not at all.
class PictureLine : public Service<PictureLine> {
public:
    struct Question {
        ThumbnailSource source;
        std::function<void(const Texture& picture)> onReady;
    };

    void Ask(Question question) {
        waiting.push_back(std::move(question));
        if (waiting.size() > LONGEST) {
            const Question oldest = std::move(waiting.front());
            waiting.pop_front();
            oldest.onReady(nullptr);
        }
        AskNext();
    }

private:
    static constexpr size_t LONGEST = 40, AT_ONCE = 6;

    void AskNext() {
        if (waiting.empty() || asked == AT_ONCE) return;
        const Question next = std::move(waiting.back());
        waiting.pop_back();
        if (!next.source.isWanted()) {
            next.onReady(nullptr);
            return AskNext();
        }
        ++asked;
        next.source.fetch(
            [line = engine::Ref<PictureLine>(*this), onReady = next.onReady](const Texture& picture) {
                if (line) {
                    --line->asked;
                    line->AskNext();
                }
                onReady(picture);
            });
    }

    std::deque<Question> waiting;
    size_t asked = 0;
};

ThumbnailSource FromCatalogue(const std::string& kind, const std::string& bucket, const std::string& recordId,
                              const std::string& fileId) {
    return {kind + recordId + "_" + fileId, [=](auto onReady) {
                CatalogueServer::Current().GetImageById(bucket, recordId, fileId, onReady);
            }};
}

}  // namespace

void GetThumbnail(ThumbnailSource source, ThumbnailReady onThumbnailReady) {
    const std::string name = source.name;
    if (auto known = DataProvider::Instance().dataCache.GetThumbnail(name)) return onThumbnailReady(known);
    PictureLine::Instance().Ask({std::move(source), [=](const Texture& picture) {
                                     if (!picture) return onThumbnailReady(nullptr);
                                     const auto thumbnail = engine::Shared<engine::Sprite>::Make(picture);
                                     DataProvider::Instance().dataCache.AddThumbnailToCache(name, thumbnail);
                                     onThumbnailReady(thumbnail);
                                 }});
}

void GetMaterialThumbnail(const std::string& materialId, const std::string& fileId,
                          ThumbnailReady onThumbnailReady) {
    GetThumbnail(FromCatalogue("mat_", "materials", materialId, fileId), std::move(onThumbnailReady));
}

void GetObjectThumbnail(const std::string& objectId, const std::string& fileId,
                        ThumbnailReady onThumbnailReady) {
    if (fileId.empty())
        return onThumbnailReady(engine::Shared<engine::Sprite>::Make(CatalogueServer::NoPicture()));
    GetThumbnail(FromCatalogue("obj_", "objects", objectId, fileId), std::move(onThumbnailReady));
}

}  // namespace app
