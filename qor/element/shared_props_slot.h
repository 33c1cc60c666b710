#pragma once

#include <functional>
#include <memory>
#include <utility>

#include "qor/element/element.h"

namespace KIVO::QOR {

/// Points to the properties that an element uses. The pointer is never null.
///
/// At first, the element uses its own properties, which belong to the slot. ReplaceProps sets
/// others, which belong to its caller. When the caller destroys these, the element falls back to
/// its own.
///
/// `Props` derives from Element::SharedProps and has `void CopyFrom(const Props&)`.
template <typename Props>
class SharedPropsSlot final : private OnDestroyListener<Element::SharedProps> {
public:
    /// What ReplaceProps does with the element's own properties. If it deletes them, the element
    /// falls back to new defaults.
    enum class Own { DELETE, KEEP };

    explicit SharedPropsSlot(Own policy = Own::DELETE) : policy_(policy) {}
    /// `onFallBack` is called when the element has fallen back to its own properties.
    explicit SharedPropsSlot(std::function<void()> onFallBack)
        : onFallBack_(std::move(onFallBack)) {}

    Props* Get() const { return current_; }
    Props* operator->() const { return current_; }
    Props& operator*() const { return *current_; }
    bool UsesOwn() const { return current_ == own_.get(); }

    /// Uses `props` from now on, or a copy of them if `copy` is set. Null stands for new defaults.
    /// The caller has to delete what this call creates. Returns false, and changes nothing, if
    /// `props` are in use already and no copy is wanted.
    bool ReplaceProps(Props* props, bool copy) {
        if (props == current_ && !copy) {
            return false;
        }
        Props* next = props;
        if (props == nullptr) {
            next = new Props();
        } else if (copy) {
            next = new Props();
            next->CopyFrom(*props);  // before `own_` is deleted, as `props` may point to it
        }
        current_->GetDestroyNotificator().RemoveDestroyListener(this);
        current_ = next;
        if (!UsesOwn()) {
            current_->GetDestroyNotificator().AddDestroyListener(this);
        }
        if (policy_ == Own::DELETE) {
            own_.reset();
        }
        return true;
    }

    /// Implements SetSharedProps for `user`: calls ReplaceProps, and invalidates `user` after a
    /// change. Returns the properties that this call has put in use, even if a listener has
    /// replaced them since: the caller may have to delete them.
    Props* ReplacePropsAndInvalidate(Element& user, Props* props, bool copy) {
        const bool changed = ReplaceProps(props, copy);
        Props* inUse = current_;
        if (changed) {
            user.Invalidate();
        }
        return inUse;
    }

private:
    void OnDestroy(const Element::SharedProps* /*props*/) override {
        if (own_ == nullptr) {
            own_ = std::make_unique<Props>();
        }
        current_ = own_.get();
        if (onFallBack_) {
            onFallBack_();
        }
    }

    Own policy_ = Own::DELETE;
    std::function<void()> onFallBack_;
    std::unique_ptr<Props> own_ = std::make_unique<Props>();
    Props* current_ = own_.get();
};

}  // namespace KIVO::QOR
