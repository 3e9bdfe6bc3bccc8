#pragma once

#include <algorithm>
#include <cstdlib>
#include <cxxabi.h>
#include <link.h>
#include <map>
#include <mutex>
#include <new>
#include <string>
#include <typeinfo>
#include <vector>

/// Counts what lives on the heap, and so what every pool and registry holds. Include it once in a program: it replaces
/// the global operators.
class HeapCensus {
public:
    /// How many there are of each class with virtual functions, and of other blocks by their size.
    using Counts = std::map<std::string, int>;

    static Counts Take() {
        isTaking_ = true;
        Counts counts = Count();
        isTaking_ = false;
        return counts;
    }

    static void* Allocate(std::size_t size) {
        void* memory = std::malloc(sizeof(Block) + std::max(size, sizeof(void*)));
        if (!memory) throw std::bad_alloc();
        auto* block = static_cast<Block*>(memory);
        *block = {};
        *reinterpret_cast<void**>(block + 1) = nullptr; // or it might look like what was there before
        if (isTaking_) return block + 1;
        const std::lock_guard lock(mutex_);
        *block = {&first_, first_.next, size, 0};
        if (block->next) block->next->previous = block;
        return (first_.next = block) + 1;
    }
    static void Free(void* memory) {
        if (!memory) return;
        Block* block = static_cast<Block*>(memory) - 1;
        if (block->previous) {
            const std::lock_guard lock(mutex_);
            block->previous->next = block->next;
            if (block->next) block->next->previous = block->previous;
        }
        std::free(block);
    }

private:
    /// Stands before each block; empty before those of the census itself.
    struct Block {
        Block *previous, *next;
        std::size_t size, alignment;
    };
    struct Seen {
        void* firstWord;
        std::size_t size;
        auto operator<=>(const Seen&) const = default;
    };

    static Counts Count() {
        std::vector<Seen> blocks;
        for (std::size_t room = 0; blocks.size() == room;) { // until there was room for all
            blocks.resize(room += 1 << 20);
            const std::lock_guard lock(mutex_);
            std::size_t count = 0;
            for (const Block* block = first_.next; block && count < room; block = block->next)
                blocks[count++] = {*reinterpret_cast<void* const*>(block + 1), block->size};
            if (count < room) blocks.resize(count);
        }
        std::map<Seen, int> groups;
        for (const Seen& block : blocks) ++groups[{TypeAt(block.firstWord) ? block.firstWord : nullptr, block.size}];
        Counts counts;
        for (const auto& [block, count] : groups) {
            const std::type_info* type = TypeAt(block.firstWord);
            counts[type ? NameOf(*type) : std::to_string(block.size) + " bytes"] += count;
        }
        return counts;
    }

    /// The class whose table of virtual functions begins there; null when none does.
    static const std::type_info* TypeAt(const void* place) {
        struct Base {
            virtual ~Base() = default;
        };
        struct Derived : Base {};
        struct Virtual : virtual Base {};
        static const auto kindOf = [](const std::type_info* type) { return *reinterpret_cast<void* const*>(type); };
        static const void* const kinds[] = {kindOf(&typeid(Base)), kindOf(&typeid(Derived)), kindOf(&typeid(Virtual))};
        if (!IsConstant(place)) return nullptr;
        const auto* type = static_cast<const std::type_info* const*>(place)[-1];
        return IsConstant(type) && std::ranges::count(kinds, kindOf(type)) ? type : nullptr;
    }
    /// In the program's segment of constants with addresses, where these tables are.
    static bool IsConstant(const void* place) {
        static const auto segment = [] {
            std::pair<std::uintptr_t, std::uintptr_t> found;
            const auto look = [](dl_phdr_info* program, std::size_t, void* result) {
                for (int i = 0; i < program->dlpi_phnum; ++i)
                    if (const auto& part = program->dlpi_phdr[i]; part.p_type == PT_GNU_RELRO) {
                        const std::uintptr_t start = program->dlpi_addr + part.p_vaddr;
                        *static_cast<decltype(found)*>(result) = {start, start + part.p_memsz};
                    }
                return 1; // the first is the program itself
            };
            dl_iterate_phdr(look, &found);
            return found;
        }();
        const auto address = reinterpret_cast<std::uintptr_t>(place);
        return address % sizeof(void*) == 0 && address >= segment.first + sizeof(void*) && address < segment.second;
    }
    static std::string NameOf(const std::type_info& type) {
        char* readable = abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr);
        const std::string name = readable ? readable : type.name();
        std::free(readable);
        return name;
    }

    static inline thread_local bool isTaking_ = false;
    static inline std::mutex mutex_;
    static inline Block first_{};
};

// Not inline, or else they might be taken for a mismatch with malloc and free.
[[gnu::noinline]] void* operator new(std::size_t size) { return HeapCensus::Allocate(size); }
[[gnu::noinline]] void operator delete(void* memory) noexcept { HeapCensus::Free(memory); }
[[gnu::noinline]] void operator delete(void* memory, std::size_t) noexcept { HeapCensus::Free(memory); }
