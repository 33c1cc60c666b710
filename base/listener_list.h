#pragma once

#include <algorithm>
#include <memory>
#include <utility>
#include <vector>

namespace KIVO::QOR {

/// A list of listeners in the order in which they were added. A listener is a function, a pointer
/// to an object or any other value. The list may be used on one thread only.
///
/// A visit calls a function with each listener, but not with those that are added or removed during
/// the visit. A listener may add and remove listeners, also itself, or destroy the list, which ends
/// the visit. The captures of a listener last until it returns.
template <typename Listener>
class ListenerList {
public:
    ListenerList() = default;
    ~ListenerList() { Clear(); }  // ends the visits that are still running
    ListenerList(const ListenerList&) = delete;
    ListenerList& operator=(const ListenerList&) = delete;

    /// A listener that is added twice is called twice.
    void Add(Listener listener) {
        entries_.push_back(std::make_shared<Entry>(Entry{std::move(listener)}));
    }

    /// Removes the first entry that equals `listener`. Returns false if there is none.
    bool Remove(const Listener& listener) {
        const auto found = Find(listener);
        return found != entries_.end() && RemoveAt(static_cast<int>(found - entries_.begin()));
    }

    /// Returns false if there is no listener at `index`.
    bool RemoveAt(int index) {
        if (index < 0 || index >= GetCount()) {
            return false;
        }
        // Destroys the listener only after the list has changed: its destructor may use the list.
        const std::shared_ptr<Entry> removed = entries_[index];
        removed->listed = false;
        entries_.erase(entries_.begin() + index);
        return true;
    }

    /// Removes the listeners for which `shouldRemove` returns true. Calls it once for each
    /// listener, in their order.
    template <typename Predicate>
    void RemoveIf(const Predicate& shouldRemove) {
        // Destroys the listeners only after the list has changed: their destructors may use it.
        const Entries previousEntries = entries_;
        std::erase_if(entries_, [&](const std::shared_ptr<Entry>& entry) {
            entry->listed = !shouldRemove(entry->listener);
            return !entry->listed;
        });
    }

    void Clear() {
        RemoveIf([](const Listener&) { return true; });
    }

    int GetCount() const { return static_cast<int>(entries_.size()); }
    bool Contains(const Listener& listener) const { return Find(listener) != entries_.end(); }

    template <typename Visitor>
    void ForEach(const Visitor& visit) const {
        VisitAll(entries_, visit);
    }

    /// Begins with the listener that was added last.
    template <typename Visitor>
    void ForEachBackwards(const Visitor& visit) const {
        VisitAll({entries_.rbegin(), entries_.rend()}, visit);
    }

    /// Ends the visit at the first listener for which `visit` returns true. Returns false if there
    /// is none.
    template <typename Visitor>
    bool VisitUntilTrue(const Visitor& visit) const {
        return VisitUntilTrue(entries_, visit);
    }

private:
    struct Entry {
        Listener listener;
        bool listed = true;  // false once it is removed, for visits that are still running
    };
    using Entries = std::vector<std::shared_ptr<Entry>>;

    auto Find(const Listener& listener) const {
        return std::ranges::find_if(entries_,
                                    [&](const auto& entry) { return entry->listener == listener; });
    }

    template <typename Visitor>
    static void VisitAll(const Entries& entries, const Visitor& visit) {
        VisitUntilTrue(entries, [&](const Listener& listener) {
            visit(listener);
            return false;
        });
    }

    /// Takes a copy of the entries, since a listener may change or destroy the list.
    template <typename Visitor>
    static bool VisitUntilTrue(const Entries entries, const Visitor& visit) {
        return std::ranges::any_of(
            entries, [&](const auto& entry) { return entry->listed && visit(entry->listener); });
    }

    Entries entries_;
};

}  // namespace KIVO::QOR
