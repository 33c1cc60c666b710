#pragma once

#include <type_traits>

namespace KIVO::QOR {

/// The address of a class's `staticBaseTypeId_`. That cell holds the id of the base class, and null
/// for the root of a family.
using TypeId = const void*;

/// Whether the object is a `Target` or of a class below it. Null is nothing.
template <typename Target, typename Object>
bool IsInstanceOf(const Object* object) {
    TypeId id = object != nullptr ? object->DynamicTypeId() : nullptr;
    while (id != nullptr && id != &Target::staticBaseTypeId_) {
        id = *static_cast<const TypeId*>(id);
    }
    return id != nullptr;
}

/// The object as a `Target`, const if it was; null when it is none.
template <typename Target, typename Object>
auto* QorDynamicCast(Object* object) {
    using Result = std::conditional_t<std::is_const_v<Object>, const Target, Target>;
    static_assert(std::is_same_v<typename Target::TypeIdOwner, std::remove_const_t<Target>>,
                  "the target has no type id of its own");
    return IsInstanceOf<Target>(object) ? static_cast<Result*>(object) : nullptr;
}

}  // namespace KIVO::QOR

/// Stands first in the root class of a family that knows its types; `public:` follows.
#define QOR_ROOT_TYPE(Class)                                        \
public:                                                             \
    using TypeIdOwner = Class;                                      \
    static constexpr KIVO::QOR::TypeId staticBaseTypeId_ = nullptr; \
    virtual KIVO::QOR::TypeId DynamicTypeId() const {               \
        return &staticBaseTypeId_;                                  \
    }

/// Stands first in each class below the root of such a family; `public:` follows.
#define QOR_TYPE(Class, Base)                                                        \
public:                                                                              \
    using TypeIdOwner = Class;                                                       \
    static constexpr KIVO::QOR::TypeId staticBaseTypeId_ = &Base::staticBaseTypeId_; \
    KIVO::QOR::TypeId DynamicTypeId() const override {                               \
        return &staticBaseTypeId_;                                                   \
    }
