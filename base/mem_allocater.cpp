#include "base/mem_allocater.h"

#include <array>
#include <cstdlib>
#include <limits>

#ifdef __SANITIZE_ADDRESS__
#include <sanitizer/asan_interface.h>
#else
#define ASAN_POISON_MEMORY_REGION(address, size)
#define ASAN_UNPOISON_MEMORY_REGION(address, size)
#endif

namespace KIVO::QOR {
namespace {

constexpr size_t ALIGNMENT = 16;
constexpr size_t BLOCKS_PER_SLAB = 64;

/// Precedes each block in memory. It is as long as ALIGNMENT, so the block is aligned too.
struct alignas(ALIGNMENT) Header {
    size_t size;
};

Header* HeaderOf(void* block) {
    return static_cast<Header*>(block) - 1;
}

/// The freed blocks that one thread keeps for its next objects. When the thread ends, a Closer
/// returns them to the pool, MemAllocater. The class itself has no destructor, because other
/// thread-local objects may still allocate and free blocks at that time.
class SpareBlocks {
public:
    /// Returns null if there is no block of that size.
    void* Take(size_t size) {
        for (size_t i = count_; i > 0; --i) {
            void* block = blocks_[i - 1];
            if (HeaderOf(block)->size == size) {
                blocks_[i - 1] = blocks_[--count_];
                ASAN_UNPOISON_MEMORY_REGION(block, size);
                return block;
            }
        }
        return nullptr;
    }

    /// Returns false if the thread is ending. The caller then has to free the block.
    bool Keep(void* block) {
        if (state_ == State::UNUSED) {
            Open();
        }
        if (state_ == State::CLOSED) {
            return false;
        }
        if (count_ == blocks_.size()) {
            // Otherwise blocks of sizes that are no longer used would fill the array for good.
            ReturnAllToPool();
        }
        ASAN_POISON_MEMORY_REGION(block, HeaderOf(block)->size);
        blocks_[count_++] = block;
        return true;
    }

private:
    enum class State { UNUSED, OPEN, CLOSED };

    void Open() {
        struct Closer {
            ~Closer() {
                spares.state_ = State::CLOSED;
                spares.ReturnAllToPool();
            }
            SpareBlocks& spares;
        };
        thread_local Closer closer{*this};
        state_ = State::OPEN;
    }

    void ReturnAllToPool() {
        while (count_ > 0) {
            MemAllocater::GetInstance().Free(blocks_[--count_]);
        }
    }

    std::array<void*, 8> blocks_{};
    size_t count_ = 0;
    State state_ = State::UNUSED;
};

constinit thread_local SpareBlocks g_spares;

}  // namespace

MemAllocater& MemAllocater::GetInstance() {
    static MemAllocater* instance = new MemAllocater();
    return *instance;
}

void* MemAllocater::Alloc(size_t size) {
    std::lock_guard<std::mutex> lock(mutex_);
    std::vector<void*>& blocks = freeBlocks_[size];
    if (blocks.empty() && !AddSlab(size, blocks)) {
        return nullptr;
    }
    void* block = blocks.back();
    blocks.pop_back();
    ASAN_UNPOISON_MEMORY_REGION(block, size);
    return block;
}

void MemAllocater::Free(void* block) {
    if (block == nullptr) {
        return;
    }
    std::lock_guard<std::mutex> lock(mutex_);
    const size_t size = HeaderOf(block)->size;
    ASAN_POISON_MEMORY_REGION(block, size);
    freeBlocks_[size].push_back(block);
}

bool MemAllocater::AddSlab(size_t size, std::vector<void*>& blocks) {
    if (size > std::numeric_limits<size_t>::max() / BLOCKS_PER_SLAB - 2 * ALIGNMENT) {
        return false;  // the size of the slab would overflow
    }
    const size_t stride = sizeof(Header) + (size + ALIGNMENT - 1) / ALIGNMENT * ALIGNMENT;
    char* slab = static_cast<char*>(std::malloc(stride * BLOCKS_PER_SLAB));
    if (slab == nullptr) {
        return false;
    }
    slabs_.push_back(slab);
    for (size_t i = 0; i < BLOCKS_PER_SLAB; ++i) {
        Header* header = new (slab + i * stride) Header{size};
        blocks.push_back(header + 1);
        ASAN_POISON_MEMORY_REGION(header + 1, size);
    }
    return true;
}

void* MemObject::operator new(size_t size) {
    void* block = operator new(size, std::nothrow);
    if (block == nullptr) {
        throw std::bad_alloc();
    }
    return block;
}

void* MemObject::operator new(size_t size, const std::nothrow_t&) noexcept {
    void* spare = g_spares.Take(size);
    return spare != nullptr ? spare : MemAllocater::GetInstance().Alloc(size);
}

void MemObject::operator delete(void* block) noexcept {
    if (block != nullptr && !g_spares.Keep(block)) {
        MemAllocater::GetInstance().Free(block);
    }
}

void MemObject::operator delete(void* block, const std::nothrow_t&) noexcept {
    operator delete(block);
}

}  // namespace KIVO::QOR
