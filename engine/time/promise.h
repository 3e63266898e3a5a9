// A result that comes later. It settles once, with a value or a reason, and then tells everybody who asked.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <variant>
#include <vector>

namespace engine {

enum class PromiseState { Pending, Resolved, Rejected };

// Copies share one result. Callbacks run at once when it is already settled, else when it settles.
template <class T = void>
class Promise {
    using Value = std::conditional_t<std::is_void_v<T>, std::monostate, T>;
    template <class Result>
    struct Unwrap {
        using Type = Result;
        static constexpr bool IS_PROMISE = false;
    };
    template <class Inner>
    struct Unwrap<Promise<Inner>> {
        using Type = Inner;
        static constexpr bool IS_PROMISE = true;
    };

public:
    Promise() : shared(std::make_shared<Shared>()) {}

    static Promise Resolved(Value value = {}) {
        Promise promise;
        promise.Resolve(std::move(value));
        return promise;
    }
    static Promise Rejected(std::string reason) {
        Promise promise;
        promise.Reject(std::move(reason));
        return promise;
    }

    // Only the first of all calls to Resolve and Reject counts.
    void Resolve(Value value = {}) const {
        if (shared->state != PromiseState::Pending) return;
        shared->value = std::move(value);
        Settle(PromiseState::Resolved);
    }
    void Reject(std::string reason) const {
        if (shared->state != PromiseState::Pending) return;
        shared->reason = std::move(reason);
        Settle(PromiseState::Rejected);
    }

    PromiseState State() const { return shared->state; }
    bool IsPending() const { return shared->state == PromiseState::Pending; }
    const Value& Get() const { return *shared->value; }  // of a resolved one
    const std::string& Reason() const { return shared->reason; }

    // Runs when this resolves; answers a promise of what the callback returns, a promise included.
    // A callback that throws rejects that answer; a rejection passes through to it.
    template <class Callback>
    auto Then(Callback callback) const {
        using Result = decltype(Invoke(callback, std::declval<const Value&>()));
        using Next = Promise<typename Unwrap<Result>::Type>;
        Next next;
        WhenSettled([next, callback = std::move(callback)](const Promise& source) mutable {
            if (source.State() == PromiseState::Rejected) return next.Reject(source.Reason());
            try {
                if constexpr (std::is_void_v<Result>) {
                    Invoke(callback, source.Get());
                    next.Resolve();
                } else if constexpr (Unwrap<Result>::IS_PROMISE) {
                    Invoke(callback, source.Get()).PassTo(next);
                } else {
                    next.Resolve(Invoke(callback, source.Get()));
                }
            } catch (const std::exception& error) {
                next.Reject(error.what());
            }
        });
        return next;
    }

    // Runs when this is rejected; the answer then counts as resolved, since the failure has been dealt with.
    Promise<> Catch(std::function<void(const std::string&)> callback) const {
        Promise<> next;
        WhenSettled([next, callback = std::move(callback)](const Promise& source) {
            try {
                if (source.State() == PromiseState::Rejected) callback(source.Reason());
                next.Resolve();
            } catch (const std::exception& error) {
                next.Reject(error.what());
            }
        });
        return next;
    }

    // The callback is given this promise: one that kept a copy of its own would never be freed if it never
    // settles.
    void WhenSettled(std::function<void(const Promise&)> callback) const {
        if (!IsPending()) return callback(*this);
        shared->waiting.push_back(std::move(callback));
    }

    void PassTo(const Promise& other) const {
        WhenSettled([other](const Promise& source) {
            source.State() == PromiseState::Resolved ? other.Resolve(source.Get())
                                                     : other.Reject(source.Reason());
        });
    }

private:
    struct Shared {
        PromiseState state = PromiseState::Pending;
        std::optional<Value> value;
        std::string reason;
        std::vector<std::function<void(const Promise&)>> waiting;
    };

    template <class Callback>
    static decltype(auto) Invoke(Callback& callback, [[maybe_unused]] const Value& value) {
        if constexpr (std::is_void_v<T>) {
            return callback();
        } else {
            return callback(value);
        }
    }

    void Settle(PromiseState state) const {
        shared->state = state;
        const Promise keep = *this;  // a callback may drop the last other one
        for (const auto& callback : std::exchange(shared->waiting, {})) callback(keep);
    }

    std::shared_ptr<Shared> shared;
};

// Resolves when all have, at once for none; rejects with the first rejection.
Promise<> All(const std::vector<Promise<>>& promises);
// Starts each step when the one before has resolved; the first rejection ends the sequence.
Promise<> Sequence(std::vector<std::function<Promise<>()>> steps);

}  // namespace engine
