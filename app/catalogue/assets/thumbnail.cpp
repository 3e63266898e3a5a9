#include "app/catalogue/assets/thumbnail.h"

#include <vector>

#include "app/catalogue/catalogue_server.h"
#include "app/catalogue/data_provider.h"
#include "app/core/service.h"
#include "engine/time/clock.h"
#include "engine/time/routine.h"

namespace app {
namespace {

using Picture = engine::Shared<engine::Texture>;

// Who scrolls fast passes hundreds of pictures and looks at the last ones. So while new ones keep coming into
// sight none is asked for, and those that have gone by then never are.
class PictureLine : public Service<PictureLine> {
public:
    struct Question {
        std::function<bool()> isAwaited;
        std::function<void(PictureReady onReady)> fetch;
        PictureReady onReady;
    };

    void Ask(Question question) {
        waiting.push_back(std::move(question));
        const uint64_t now = engine::Frame::Count(), pause = now - std::exchange(latest, now);
        const bool isFollowing = pause > 0 && pause < REST;  // those of one frame belong together
        if (isFollowing && !std::exchange(isMoving, true)) engine::Routines::Start(GoOnOnceCalm(), Id());
        AskNext();
    }

private:
    static constexpr uint64_t REST = 10;  // frames, since a slow device shows fewer of a scrolling list
    static constexpr size_t AT_ONCE = 6;

    engine::Routine GoOnOnceCalm() {
        co_await engine::Until([this] { return engine::Frame::Count() - latest >= REST; });
        isMoving = false;
        AskNext();
    }

    void AskNext() {
        while (!isMoving && asked < AT_ONCE && !waiting.empty()) {
            const Question next = std::move(waiting.back());
            waiting.pop_back();
            if (!next.isAwaited()) continue;
            ++asked;
            next.fetch(
                [line = engine::Ref<PictureLine>(*this), onReady = next.onReady](const Picture& picture) {
                    if (line) {
                        --line->asked;
                        line->AskNext();
                    }
                    onReady(picture);
                });
        }
    }

    std::vector<Question> waiting;  // the latest come first
    size_t asked = 0;
    uint64_t latest = 0 - REST;  // frame with a question; the very first one doesn't follow any
    bool isMoving = false;
};

}  // namespace

void GetThumbnail(const std::string& name, PictureSource fetch, ThumbnailReady onThumbnailReady) {
    if (auto known = DataProvider::Instance().dataCache.GetThumbnail(name)) return onThumbnailReady(known);
    const auto keep = [name, onThumbnailReady](const Picture& picture) {
        const Thumbnail thumbnail = picture ? Thumbnail::Make(picture) : nullptr;
        DataProvider::Instance().dataCache.AddThumbnailToCache(name, thumbnail);
        onThumbnailReady(thumbnail);
    };
    PictureLine::Instance().Ask(
        {[onThumbnailReady] { return onThumbnailReady.IsAwaited(); }, std::move(fetch), keep});
}

static PictureSource FromCatalogue(const std::string& bucket, const std::string& recordId,
                                   const std::string& fileId) {
    return [=](PictureReady onReady) {
        CatalogueServer::Current().GetImageById(bucket, recordId, fileId, std::move(onReady));
    };
}

void GetMaterialThumbnail(const std::string& materialId, const std::string& fileId,
                          ThumbnailReady onThumbnailReady) {
    GetThumbnail("mat_" + materialId + "_" + fileId, FromCatalogue("materials", materialId, fileId),
                 std::move(onThumbnailReady));
}

void GetObjectThumbnail(const std::string& objectId, const std::string& fileId,
                        ThumbnailReady onThumbnailReady) {
    if (fileId.empty()) return onThumbnailReady(Thumbnail::Make(CatalogueServer::NoPicture()));
    GetThumbnail("obj_" + objectId + "_" + fileId, FromCatalogue("objects", objectId, fileId),
                 std::move(onThumbnailReady));
}

}  // namespace app
