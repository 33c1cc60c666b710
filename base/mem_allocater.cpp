#include "base/mem_allocater.h"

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

/// Stands before each block's payload and keeps it aligned.
struct alignas(ALIGNMENT) Header {
    size_t size;
};

Header* HeaderOf(void* payload) {
    return static_cast<Header*>(payload) - 1;
}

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
    void* payload = blocks.back();
    blocks.pop_back();
    ASAN_UNPOISON_MEMORY_REGION(payload, size);
    return payload;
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
        return false;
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
    void* block = MemAllocater::GetInstance().Alloc(size);
    if (block == nullptr) {
        throw std::bad_alloc();
    }
    return block;
}

void* MemObject::operator new(size_t size, const std::nothrow_t&) noexcept {
    return MemAllocater::GetInstance().Alloc(size);
}

void MemObject::operator delete(void* block) noexcept {
    MemAllocater::GetInstance().Free(block);
}

void MemObject::operator delete(void* block, const std::nothrow_t&) noexcept {
    MemAllocater::GetInstance().Free(block);
}

}  // namespace KIVO::QOR
