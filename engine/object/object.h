// Identity of everything that others may still refer to after it is gone.
#pragma once

#include <cstdint>
#include <functional>
#include <stdexcept>
#include <type_traits>
#include <typeinfo>
#include <unordered_map>
#include <vector>

namespace engine {

struct ObjectId {
    uint32_t slot = 0;
    uint32_t generation = 0;  // 0: nobody

    bool operator==(const ObjectId&) const = default;
    uint64_t Key() const { return uint64_t{slot} << 32 | generation; }
};

class Object {
public:
    Object();
    // A copy is somebody else. While a template is copied, it takes the identity reserved for it.
    Object(const Object& original);
    Object& operator=(const Object&) = delete;
    virtual ~Object();

    ObjectId Id() const { return id; }
    bool IsDestroyed() const { return Find(id) != this; }
    // Null once the object has been destroyed, even while its memory is still valid.
    static Object* Find(ObjectId id);

protected:
    // From now on every reference to this object reads as absent.
    void Forget();

private:
    friend class CopyScope;
    ObjectId id;
};

// Lives while the members of a template are copied: references among them then point at the copies.
class CopyScope {
public:
    CopyScope() : outer(current) { current = this; }
    ~CopyScope();
    CopyScope(const CopyScope&) = delete;
    CopyScope& operator=(const CopyScope&) = delete;

    // Gives the copy of this object an identity before the copy exists.
    void Reserve(const Object& original);
    static ObjectId Translate(ObjectId id) { return current ? current->StandIn(id) : id; }

private:
    friend class Object;
    ObjectId StandIn(ObjectId id) const;

    static inline CopyScope* current = nullptr;
    CopyScope* outer;
    std::unordered_map<uint64_t, ObjectId> standIns;
};

// A dynamic_cast that takes a tenth of the time where no class is derived from the wanted one. Clang 17 does
// this by itself.
template <class T, class Base>
T* Cast(Base* object) {
    if constexpr (std::is_final_v<T>) {
        return object && typeid(*object) == typeid(T) ? static_cast<T*>(object) : nullptr;
    } else {
        return dynamic_cast<T*>(object);
    }
}

// Thrown when a destroyed object is used through a reference.
class GoneError : public std::runtime_error {
public:
    GoneError() : std::runtime_error("The object this refers to has been destroyed") {}
};

// A reference that is safe for ever: a destroyed object reads as absent.
template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* object) : id(object ? Identity(*object) : ObjectId{}) {}
    Ref(T& object) : id(Identity(object)) {}
    Ref(const Ref& other) : id(CopyScope::Translate(other.id)) {}
    Ref(Ref&& other) noexcept = default;
    template <class Derived, class = std::enable_if_t<std::is_convertible_v<Derived*, T*>>>
    Ref(const Ref<Derived>& other) : id(other.Id()) {}
    Ref& operator=(const Ref& other) = default;
    Ref& operator=(Ref&& other) noexcept = default;

    T* Get() const {
        Object* object = Object::Find(id);
        if constexpr (std::is_base_of_v<Object, T>) {
            return static_cast<T*>(object);
        } else {
            return dynamic_cast<T*>(object);
        }
    }
    T& operator*() const {
        T* object = Get();
        if (!object) throw GoneError();
        return *object;
    }
    T* operator->() const { return &**this; }
    explicit operator bool() const { return Object::Find(id) != nullptr; }

    ObjectId Id() const { return id; }
    // Two references to nobody are equal, whoever they used to mean.
    bool operator==(const Ref& other) const { return Object::Find(id) == Object::Find(other.id); }
    bool operator==(const T* object) const { return Get() == object; }

private:
    static ObjectId Identity(const T& object) {
        if constexpr (std::is_base_of_v<Object, T>) {
            return object.Object::Id();
        } else {
            return dynamic_cast<const Object&>(object).Id();
        }
    }

    ObjectId id;
};

}  // namespace engine

template <class T>
struct std::hash<engine::Ref<T>> {
    size_t operator()(const engine::Ref<T>& ref) const { return std::hash<uint64_t>()(ref.Id().Key()); }
};
