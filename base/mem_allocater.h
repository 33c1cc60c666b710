#pragma once

#include <cstddef>
#include <map>
#include <mutex>
#include <new>
#include <vector>

namespace KIVO::QOR {

/// A memory pool for small objects that are created and deleted with every frame. It has a list of
/// free blocks for each size. Blocks are aligned to 16 bytes. They return to the pool, never to the
/// system. Any thread may use it.
class MemAllocater {
public:
    /// The instance is never destroyed: other threads may still free blocks while the process ends.
    static MemAllocater& GetInstance();

    /// Returns null if there is not enough memory.
    void* Alloc(size_t size);
    /// Ignores null.
    void Free(void* block);

private:
    MemAllocater() = default;

    /// Allocates a slab, which is memory for many blocks of this size, and adds these to `blocks`.
    /// Returns false if there is not enough memory.
    bool AddSlab(size_t size, std::vector<void*>& blocks);

    std::map<size_t, std::vector<void*>> freeBlocks_;  // by exact size
    std::vector<void*> slabs_;                         // each has blocks of one size
    std::mutex mutex_;
};

/// Base of classes whose objects are allocated in the pool, such as the items of a recorded
/// drawing. Each thread keeps the last few blocks that it has freed for its next objects. So it
/// rarely locks the pool when it records a drawing again.
class MemObject {
public:
    static void* operator new(size_t size);
    static void* operator new(size_t size, const std::nothrow_t&) noexcept;
    static void operator delete(void* block) noexcept;
    static void operator delete(void* block, const std::nothrow_t&) noexcept;
};

}  // namespace KIVO::QOR
