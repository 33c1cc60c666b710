#pragma once

#include <type_traits>

namespace KIVO::QOR {

/// Identifies a class: the address of its `staticBaseTypeId_`. That constant holds the id of the
/// base class, or null in a root class, so the ids lead from each class to all its bases.
using TypeId = const void*;

/// Returns whether the object is a `Target` or of a class derived from it. False for null.
template <typename Target, typename Object>
bool IsInstanceOf(const Object* object) {
    TypeId id = object != nullptr ? object->DynamicTypeId() : nullptr;
    while (id != nullptr && id != &Target::staticBaseTypeId_) {
        id = *static_cast<const TypeId*>(id);  // the id of the base class
    }
    return id != nullptr;
}

/// Returns the object as a `Target`, or null if it is none. The result is const if the object is.
template <typename Target, typename Object>
auto* QorDynamicCast(Object* object) {
    using Result = std::conditional_t<std::is_const_v<Object>, const Target, Target>;
    static_assert(std::is_same_v<typename Target::TypeIdOwner, std::remove_const_t<Target>>,
                  "the target has no type id of its own");
    return IsInstanceOf<Target>(object) ? static_cast<Result*>(object) : nullptr;
}

}  // namespace KIVO::QOR

/// Makes QorDynamicCast work for this class and the classes derived from it. Put it first in the
/// class, and write the access of the next members after it: the macro makes them public.
#define QOR_ROOT_TYPE(Class)                                        \
public:                                                             \
    using TypeIdOwner = Class;                                      \
    static constexpr KIVO::QOR::TypeId staticBaseTypeId_ = nullptr; \
    virtual KIVO::QOR::TypeId DynamicTypeId() const {               \
        return &staticBaseTypeId_;                                  \
    }

/// Makes a class derived from one with QOR_ROOT_TYPE a possible target of QorDynamicCast. Put it
/// first in the class, and write the access of the next members after it, as for QOR_ROOT_TYPE.
#define QOR_TYPE(Class, Base)                                                        \
public:                                                                              \
    using TypeIdOwner = Class;                                                       \
    static constexpr KIVO::QOR::TypeId staticBaseTypeId_ = &Base::staticBaseTypeId_; \
    KIVO::QOR::TypeId DynamicTypeId() const override {                               \
        return &staticBaseTypeId_;                                                   \
    }
