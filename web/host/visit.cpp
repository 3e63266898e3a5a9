/*
 * Passes the engine's questions about the page on to JavaScript and brings the answers back. Most
 * are answered within the call. `Remember` and `Refresh` instead give the page a callback on the
 * heap, which returns later through `VisitAnswered` and only then hands the caller's function to
 * the network, so that it runs with the other deliveries.
 */
#include "web/host/visit.h"

#include <emscripten.h>
#include <emscripten/heap.h>

#include "web/host/border.h"
#include "web/host/network.h"

using engine::Bytes;

using OnDone = std::function<void()>;  // lives until the page answers

EM_JS(Bytes*, PageProgramDate, (), { return Module.page.programDate(); })
EM_JS(bool, PageIsRemembered, (const char* folder),
      { return Module.page.isRemembered(UTF8ToString(folder)); })
EM_JS(void, PageRemember, (void* question), { Module.page.remember(question); })
EM_JS(void, PageAskBeforeLeaving, (bool asks), { Module.page.askBeforeLeaving(asks); })
EM_JS(Bytes*, PageVisit, (), { return Module.page.visit(); })
EM_JS(void, PageTakeName, (const char* name), { Module.page.takeName(UTF8ToString(name)); })
EM_JS(void, PageRefresh, (double patience, void* question), { Module.page.refresh(patience, question); })
EM_JS(bool, PageKnowsOthers, (), { return Module.page.knowsOthers(); })
EM_JS(bool, PageIsGoingOn, (const char* visit), { return Module.page.isGoingOn(UTF8ToString(visit)); })

namespace web {

std::string Visit::ProgramDate() {
    return Text(PageProgramDate());
}

bool Visit::IsRemembered(const std::string& folder) {
    return PageIsRemembered(folder.c_str());
}

void Visit::Remember(std::function<void()> onDone) {
    // The callback keeps `this`, so the `Visit` must outlive every question still open.
    PageRemember(new OnDone([this, onDone] { network.DeliverLater(onDone); }));
}

void Visit::AskBeforeLeaving(bool asks) {
    PageAskBeforeLeaving(asks);
}

// Shifting by 20 bits turns bytes into mebibytes: 2147483648 becomes 2048.
int Visit::MemoryLimit() {
    return static_cast<int>(emscripten_get_heap_max() >> 20);
}

std::string Visit::Name() {
    return Text(PageVisit());
}

void Visit::TakeName(const std::string& name) {
    PageTakeName(name.c_str());
}

void Visit::Refresh(double patience, std::function<void()> onDone) {
    PageRefresh(patience, new OnDone([this, onDone] { network.DeliverLater(onDone); }));
}

bool Visit::KnowsOthers() {
    return PageKnowsOthers();
}

bool Visit::IsGoingOn(const std::string& name) {
    return PageIsGoingOn(name.c_str());
}

}  // namespace web

extern "C" {

// Takes back the callback that was given away with `new` and frees it after the call. The page
// must therefore answer a question exactly once: a second answer would use freed memory, and none
// would leak it.
EMSCRIPTEN_KEEPALIVE void VisitAnswered(OnDone* question) {
    const std::unique_ptr<OnDone> answer(question);
    (*answer)();
}

}  // extern "C"
