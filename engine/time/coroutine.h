// One name for the coroutine support of both compilers: the browser's still keeps it among the experiments.
#pragma once

#if __has_include(<coroutine>) && !defined(__EMSCRIPTEN__)
#include <coroutine>
namespace engine {
using std::coroutine_handle;
using std::suspend_always;
}  // namespace engine
#else
#include <experimental/coroutine>
namespace engine {
using std::experimental::coroutine_handle;
using std::experimental::suspend_always;
}  // namespace engine
#endif
