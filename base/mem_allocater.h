#pragma once

#include <cstddef>
#include <map>
#include <mutex>
#include <new>
#include <vector>

namespace KIVO::QOR {

/// A pool of equally sized blocks for small objects that come and go with every frame. Blocks are
/// aligned to 16 bytes and go back to the pool, never to the system. Any thread may use it.
class MemAllocater {
public:
    /// Never destroyed: other threads may still free blocks while the process ends.
    static MemAllocater& GetInstance();

    /// Null when the system has no memory.
    void* Alloc(size_t size);
    /// Null is ignored.
    void Free(void* block);

private:
    MemAllocater() = default;

    bool AddSlab(size_t size, std::vector<void*>& blocks);

    std::map<size_t, std::vector<void*>> freeBlocks_;  // by exact size
    std::vector<void*> slabs_;
    std::mutex mutex_;
};

/// Base of classes whose objects live in the pool. A thread keeps the last few blocks that it has
/// freed for its own next objects: to record a drawing again then takes no lock of the pool's.
class MemObject {
public:
    static void* operator new(size_t size);
    static void* operator new(size_t size, const std::nothrow_t&) noexcept;
    static void operator delete(void* block) noexcept;
    static void operator delete(void* block, const std::nothrow_t&) noexcept;
};

}  // namespace KIVO::QOR
