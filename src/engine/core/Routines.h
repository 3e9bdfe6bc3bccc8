#pragma once

#include "engine/core/Component.h"
#include "engine/core/Routine.h"

#include <vector>

namespace engine {

/// All running routines, in order of their start.
class Routines {
public:
    Routines() = default;
    Routines(const Routines&) = delete;
    Routines& operator=(const Routines&) = delete;
    ~Routines();

    RoutineHandle Start(Component* owner, Routine routine);
    bool IsRunning(std::uint64_t id) const;
    void Stop(std::uint64_t id);
    void EndOf(const Component* owner);

    enum class Turn {
        Delivered, // before the first hooks: who waited for an operation, so that what these find is ready
        Frame,     // all others as well, each once a frame
        EndOfFrame // only who waits for that
    };
    /// Goes on with those whose wait is over.
    void Run(Turn turn);

private:
    struct Entry {
        std::uint64_t id;
        const Component* owner;
        Routine::Handle handle; // null when it has ended
        bool resumed;           // is on the stack now
        bool stopped;
        int frame = 0; // in which it last ran
    };
    void Resume(std::size_t index);
    void End(Entry& entry);

    std::vector<Entry> entries_;
    std::uint64_t lastId_ = 0;
};

} // namespace engine
