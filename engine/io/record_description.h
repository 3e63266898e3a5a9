// Compiles the descriptions of the records that a source file reads or writes. That takes long, and each is
// needed once: include this only where the linker misses one.
#pragma once

#include "engine/io/record.h"

namespace engine {

template <class T>
const RecordClass& RecordClass::Of() {
    static const RecordClass known = [] {
        RecordClass description;
        description.type = &typeid(T);
        description.size = sizeof(T);
        if constexpr (std::is_default_constructible_v<T>) {
            description.make = []() -> std::shared_ptr<void> { return std::make_shared<T>(); };
        }
        Fields<T> fields(description);
        DescribeRecord(fields);
        description.Complete();
        return description;
    }();
    return known;
}

template <class T>
template <class Value>
void Fields<T>::AddMember(const char* name, Value T::*member, FieldUse use) {
    alignas(T) char space[sizeof(T)];  // nothing lives there: only the distance counts
    const size_t offset = reinterpret_cast<char*>(&(reinterpret_cast<T*>(space)->*member)) - space;
    description.Add({name, &TypeOf<Value>(), offset, use});
}

template <class T>
template <class Base>
void Fields<T>::Extends() {
    alignas(T) char space[sizeof(T)];
    Base* base = reinterpret_cast<T*>(space);
    description.base = &RecordClass::Of<Base>();
    description.baseOffset = reinterpret_cast<char*>(base) - space;
}

template <class T>
template <class Value, class Owner>
void Fields<T>::AddProperty(const char* name, Value (Owner::*compute)() const) {
    using Plain = std::remove_cv_t<std::remove_reference_t<Value>>;
    description.Add({name, &TypeOf<Plain>(), 0, FieldUse::Property,
                     [compute](const void* record, const RecordField::Use& use) {
                         const Plain& value = (static_cast<const T*>(record)->*compute)();
                         use(&value);
                     }});
}

}  // namespace engine
