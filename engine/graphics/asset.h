// Meshes, textures and materials: counted, freed when nobody uses them, and absent everywhere once destroyed.
#pragma once

#include <string>
#include <utility>

#include "engine/graphics/drawn.h"
#include "engine/object/object.h"

namespace engine {

class Asset : public Drawn {
public:
    std::string name;

    bool IsDestroyed() const { return destroyed; }

protected:
    Asset() = default;
    virtual ~Asset() = default;
    // Gives back the memory of what it holds; the asset itself lives until the last handle is gone.
    virtual void FreeContent() = 0;

private:
    template <class T>
    friend class Shared;

    void End() {
        destroyed = true;
        Withdraw(users > 1);
        FreeContent();
    }

    int users = 0;
    bool destroyed = false;
};

// A handle that keeps its asset alive:
//     auto mesh = Shared<Mesh>::Make();
template <class T>
class Shared {
public:
    Shared() = default;
    Shared(std::nullptr_t) {}
    explicit Shared(T* one) : asset(one) { Enter(); }
    Shared(const Shared& other) : asset(other.asset) { Enter(); }
    Shared(Shared&& other) noexcept : asset(std::exchange(other.asset, nullptr)) {}
    Shared& operator=(Shared other) noexcept {
        std::swap(asset, other.asset);
        return *this;
    }
    ~Shared() {
        if (asset && --asset->users == 0) delete asset;
    }

    template <class... Args>
    static Shared Make(Args&&... args) {
        return Shared(new T(std::forward<Args>(args)...));
    }

    T* Get() const { return asset && !asset->destroyed ? asset : nullptr; }  // null once destroyed
    T& operator*() const {
        T* present = Get();
        if (!present) throw GoneError();
        return *present;
    }
    T* operator->() const { return &**this; }
    explicit operator bool() const { return Get() != nullptr; }
    // All that have been destroyed are the same nobody.
    bool operator==(const Shared& other) const { return Get() == other.Get(); }

    bool IsLast() const { return asset && asset->users == 1; }  // nobody else holds it
    // For everybody who still holds it.
    void Destroy() const {
        if (*this) asset->End();
    }

private:
    void Enter() const {
        if (asset) ++asset->users;
    }

    T* asset = nullptr;
};

}  // namespace engine
