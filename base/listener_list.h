#pragma once

#include <algorithm>
#include <memory>
#include <utility>
#include <vector>

namespace KIVO::QOR {

/// Listeners of any kind, in the order in which they came: functions, or pointers to objects.
///
/// A visit reaches those that are listed when it begins, and still are when their turn comes. A
/// listener may add and remove listeners meanwhile, itself included, or destroy the list; what it
/// has captured lasts until it returns. For one thread.
template <typename Listener>
class ListenerList {
public:
    ListenerList() = default;
    ~ListenerList() { Clear(); }
    ListenerList(const ListenerList&) = delete;
    ListenerList& operator=(const ListenerList&) = delete;

    /// A listener that is added twice is called twice.
    void Add(Listener listener) {
        entries_.push_back(std::make_shared<Entry>(Entry{std::move(listener)}));
    }

    /// Removes the first entry that equals `listener`. Returns false if there is none.
    bool Remove(const Listener& listener) {
        const auto place = Find(listener);
        return place != entries_.end() && RemoveAt(static_cast<int>(place - entries_.begin()));
    }

    /// False when there is none at `index`.
    bool RemoveAt(int index) {
        if (index < 0 || index >= GetCount()) {
            return false;
        }
        // Destroyed last: its destructor may call this object.
        const std::shared_ptr<Entry> removed = entries_[index];
        removed->listed = false;
        entries_.erase(entries_.begin() + index);
        return true;
    }

    /// Asks `leaves` once for each, in their order.
    template <typename Predicate>
    void RemoveIf(const Predicate& leaves) {
        // Destroyed last: the listeners' destructors may call this object.
        const Entries before = entries_;
        std::erase_if(entries_, [&](const std::shared_ptr<Entry>& entry) {
            entry->listed = !leaves(entry->listener);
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

    /// From the last that came to the first.
    template <typename Visitor>
    void ForEachBackwards(const Visitor& visit) const {
        VisitAll({entries_.rbegin(), entries_.rend()}, visit);
    }

    /// Up to the first for which `visit` returns true. False when there is none.
    template <typename Visitor>
    bool VisitUntilTrue(const Visitor& visit) const {
        return VisitUntilTrue(entries_, visit);
    }

private:
    struct Entry {
        Listener listener;
        bool listed = true;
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

    template <typename Visitor>
    static bool VisitUntilTrue(const Entries entries, const Visitor& visit) {
        return std::ranges::any_of(
            entries, [&](const auto& entry) { return entry->listed && visit(entry->listener); });
    }

    Entries entries_;
};

}  // namespace KIVO::QOR
