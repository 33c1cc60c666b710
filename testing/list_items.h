// The parts of a list that an application provides: a provider with its data, a pool and an item
// animation. Tests and benchmarks use them.
#pragma once

#include <algorithm>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "base/call_if_set.h"
#include "qor/component/layout_axis.h"
#include "qor/component/ui_component_container.h"
#include "qor/component/ui_margin_layout_config.h"
#include "qor/list/animation/ui_item_animation.h"
#include "qor/list/data/ui_provider.h"
#include "qor/list/recycle/ui_component_owner.h"
#include "qor/list/recycle/ui_list_component_pool.h"
#include "testing/host_owned.h"

namespace KIVO::QOR {

/// Records events as text.
class Notes {
public:
    void Note(const std::string& what) { notes_.push_back(what); }

    /// Returns the notes since the last call, such as "bind 3, bind 4", and drops them. With a
    /// prefix, returns only the notes that begin with it, but drops all.
    std::string TakeEvents(const std::string& prefix = "") {
        std::string text;
        for (const std::string& note : std::exchange(notes_, {})) {
            if (note.starts_with(prefix)) {
                text.append(text.empty() ? "" : ", ").append(note);
            }
        }
        return text;
    }

private:
    std::vector<std::string> notes_;
};

struct ListItem {
    int64_t id = -1;
    int size = 0;  // in pixels, along the list; across it, an item fills the list
    int type = 0;
    int version = 0;      // counts its changes
    int fullChanges = 0;  // counts those of all its data

    bool operator==(const ListItem&) const = default;
};

/// The component of an item. Counts how often it is measured and laid out.
struct ItemView : UIComponentContainer {
    void OnMeasureContent(uint32_t widthSpec, uint32_t heightSpec) override {
        ++measures;
        UIComponentContainer::OnMeasureContent(widthSpec, heightSpec);
    }
    void BeforeLayout() override { ++layouts; }

    int measures = 0;
    int layouts = 0;
};

/// An owner with its component, and the item to which it was last bound.
struct ItemOwner : UIComponentOwner {
    explicit ItemOwner(std::unique_ptr<UIComponent> component = std::make_unique<ItemView>())
        : UIComponentOwner(*component), view(std::move(component)) {}

    static ItemOwner& Of(UIComponentOwner& owner) { return static_cast<ItemOwner&>(owner); }
    /// Returns the id of the item, with a mark for each change: "3", "3'".
    std::string Name() const { return std::to_string(item.id).append(item.version, '\''); }

    ListItem item;
    // Set while the provider, the pool or the host keeps the owner alive.
    bool heldByProvider = true;
    bool heldByPool = false;
    bool heldByHost = false;  // set only by tests
    std::unique_ptr<UIComponent> view;
};

/// Keeps its items in a vector. Their ids count up from 0. Lists use the ids only after
/// SetHasUniqueIdentifier.
///
/// Notes the calls of the lists, with the names of the items:
///
///     "create 0" (the type), "bind 3", "bind 3' with 7 8" (payloads), "attach 3", "detach 3",
///     "recycle 3" (on the way to the pool), "hold 3" (the provider has to keep the owner alive),
///     "release 3" (it need not any longer)
class VectorProvider : public UIProvider, public Notes {
public:
    /// Replaces all items. Does not tell the lists.
    void Fill(int count) {
        nextId_ = 0;
        items.resize(count);
        std::ranges::generate(items, [this] { return NewItem(); });
    }

    // Insert, Remove, Move and Change tell the lists.

    void Insert(int position, int count = 1) {
        const auto first = items.insert(items.begin() + position, count, ListItem());
        std::generate_n(first, count, [this] { return NewItem(); });
        NotifyItemRangeInserted(position, count);
    }
    void Remove(int position, int count = 1) {
        items.erase(items.begin() + position, items.begin() + position + count);
        NotifyItemRangeRemoved(position, count);
    }
    void Move(int from, int to) {
        const ListItem item = items.at(from);
        items.erase(items.begin() + from);
        items.insert(items.begin() + to, item);
        NotifyItemMoved(from, to);
    }
    void Change(int position, int count = 1, int64_t payload = NO_PAYLOAD) {
        for (int i = position; i < position + count; ++i) {
            ++items.at(i).version;
            items.at(i).fullChanges += payload == NO_PAYLOAD ? 1 : 0;
        }
        NotifyItemRangeChanged(position, count, payload);
    }

    /// Releases the owners that nobody holds, like the garbage collector of the host.
    void CollectGarbage() {
        std::erase_if(owners, [](const auto& owner) {
            return !owner->heldByProvider && !owner->heldByPool && !owner->heldByHost;
        });
    }

    int GetItemCount() override { return static_cast<int>(items.size()); }
    int GetItemViewType(int position) override { return items.at(position).type; }
    int64_t GetItemId(int position) override { return items.at(position).id; }

    UIComponentOwner* OnCreateComponentOwner(UIComponentContainer&, int type) override {
        ++created;
        if (recordsCalls) {
            Note(std::string("create ").append(std::to_string(type)));
        }
        owners.push_back(MakeHostOwned<ItemOwner>(CallIfSet(makeView, type)));
        return owners.back().get();
    }
    void OnBindComponentOwner(UIComponentOwner& owner, int position) override {
        OnBindComponentOwner(owner, position, {});
    }
    void OnBindComponentOwner(UIComponentOwner& base, int position,
                              const std::vector<int64_t>& payloads) override {
        ++binds;
        ItemOwner& owner = ItemOwner::Of(base);
        const ListItem shown = std::exchange(owner.item, items.at(position));
        if (!payloads.empty()) {  // the owner still shows the rest as it was
            owner.item.fullChanges = shown.id == owner.item.id ? shown.fullChanges : -1;
        }
        if (!IsInstanceOf<UIMarginLayoutConfig>(owner.view->GetLayoutConfig())) {
            // The list would replace a configuration without margins, and the size set below would
            // be lost.
            const UIMarginLayoutConfig config(MATCH_PARENT, MATCH_PARENT);
            owner.view->SetLayoutConfig(&config);
        }
        owner.view->SetWidth(axis.Of<int>(owner.item.size, MATCH_PARENT));
        owner.view->SetHeight(axis.Of<int>(MATCH_PARENT, owner.item.size));
        NoteOf("bind ", owner, payloads);
        CallIfSet(onBind, owner, position);
    }

    void OnViewBoundToWindow(UIComponentOwner& owner) override { NoteOf("attach ", owner); }
    void OnViewUnboundFromWindow(UIComponentOwner& owner) override { NoteOf("detach ", owner); }
    void OnComponentOwnerToCachePool(UIComponentOwner& owner) override {
        NoteOf("recycle ", owner);
    }
    void HoldComponentOwner(UIComponentOwner& owner) override {
        ItemOwner::Of(owner).heldByProvider = true;
        NoteOf("hold ", owner);
    }
    void ReleaseComponentOwner(UIComponentOwner& owner) override {
        ItemOwner::Of(owner).heldByProvider = false;
        NoteOf("release ", owner);
    }

    std::vector<ListItem> items;
    int itemSize = 20;         // length of new items, in pixels
    LayoutAxis axis = Y_AXIS;  // the axis of the list
    std::function<std::unique_ptr<UIComponent>(int type)> makeView = [](int) {
        return std::make_unique<ItemView>();
    };
    std::function<void(ItemOwner&, int position)> onBind;  // called at the end of each bind
    bool recordsCalls = true;  // false saves the time and the memory of the notes

    int created = 0;
    int binds = 0;
    std::vector<HostOwned<ItemOwner>> owners;  // all but those that CollectGarbage has released

private:
    ListItem NewItem() { return {nextId_++, itemSize}; }

    void NoteOf(const char* what, UIComponentOwner& owner,
                const std::vector<int64_t>& payloads = {}) {
        if (!recordsCalls) {
            return;
        }
        std::string note = std::string(what).append(ItemOwner::Of(owner).Name());
        note.append(payloads.empty() ? "" : " with");
        for (const int64_t payload : payloads) {
            note.append(" ").append(std::to_string(payload));
        }
        Note(note);
    }

    int64_t nextId_ = 0;
};

/// A pool for the owners of a VectorProvider. Sets `heldByPool` while it holds an owner.
class HoldingPool : public UIListComponentPool {
public:
    void HoldComponentOwner(UIComponentOwner* owner) override {
        ItemOwner::Of(*owner).heldByPool = true;
        held.emplace_back(owner);
    }
    void ReleaseComponentOwner(UIComponentOwner* owner) override {
        ItemOwner::Of(*owner).heldByPool = false;
        std::erase(held, owner);
    }
    void ReleaseAllComponentOwner() override {
        for (const auto& owner : std::exchange(held, {})) {
            if (owner) {
                ItemOwner::Of(*owner).heldByPool = false;
            }
        }
    }

    std::vector<SharedDataPointer<UIComponentOwner>> held;
};

/// An item animation that moves nothing. The animation of an item runs until EndAnimation or
/// EndAnimations is called. Notes the top left corner of each item before and after the change, or
/// "?" if it has none:
///
///     "appear 5 ? > 0,80", "disappear 1 0,20 > ?", "persist 2 0,40 > 0,20",
///     "change 3 to 3' 0,60 > 0,40", "run"
///
/// An item that persists at the same position is finished at once, without a note.
class RecordingAnimation : public UIItemAnimation, public Notes {
public:
    bool AnimateDisappearance(UIComponentOwner& owner, Info pre, Info post) override {
        return Begin("disappear ", owner, owner, pre, post);
    }
    bool AnimateAppearance(UIComponentOwner& owner, Info pre, Info post) override {
        return Begin("appear ", owner, owner, pre, post);
    }
    bool AnimatePersistence(UIComponentOwner& owner, Info pre, Info post) override {
        if (Corner(pre) == Corner(post)) {
            ForwardAnimationFinished(owner);
            return false;
        }
        return Begin("persist ", owner, owner, pre, post);
    }
    bool AnimateChange(UIComponentOwner& oldOwner, UIComponentOwner& newOwner, Info pre,
                       Info post) override {
        return Begin("change ", oldOwner, newOwner, pre, post);
    }

    void RunPendingAnimations() override { Note("run"); }
    void EndAnimation(UIComponentOwner& owner) override {
        // An owner can have several animations. The end of each is reported.
        for (size_t count = std::erase(running, &owner); count > 0; --count) {
            ForwardAnimationFinished(owner);
        }
    }
    void EndAnimations() override {
        std::erase(running, nullptr);  // owners that have been destroyed
        while (!running.empty()) {
            EndAnimation(*running.front());
            std::erase(running, nullptr);
        }
    }
    bool IsRunning() override { return !running.empty(); }
    bool CanReuseUpdatedComponentOwner(UIComponentOwner& owner,
                                       const std::vector<int64_t>& payloads) override {
        return reusesOwners || !payloads.empty() || owner.IsInvalid();
    }

    /// If false, an item that changes without payloads gets a second owner, unless its owner is
    /// invalid.
    bool reusesOwners = false;
    std::vector<SharedDataPointer<UIComponentOwner>> running;

private:
    static std::string Corner(const Info& info) {
        return info ? std::to_string(info->left).append(",").append(std::to_string(info->top))
                    : "?";
    }

    /// `successor` is the owner of the item after the change, and may be `owner` itself.
    bool Begin(std::string note, UIComponentOwner& owner, UIComponentOwner& successor,
               const Info& pre, const Info& post) {
        note.append(ItemOwner::Of(owner).Name());
        running.emplace_back(&owner);
        if (&successor != &owner) {
            note.append(" to ").append(ItemOwner::Of(successor).Name());
            running.emplace_back(&successor);
        }
        Note(note.append(" ").append(Corner(pre)).append(" > ").append(Corner(post)));
        return true;
    }
};

}  // namespace KIVO::QOR
