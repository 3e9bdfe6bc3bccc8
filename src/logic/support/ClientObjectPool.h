#pragma once

#include "logic/support/TimeAPI.h"

#include <concepts>
#include <memory>
#include <utility>
#include <vector>

namespace ClientLogic {

/// Reusable objects: at most `count` wait idle, and the owner's sweeps drop those that have waited for 30 seconds, down
/// to `keep_size`. The pool never cleans an object; whoever hands it back does. It ends the object's life for those who
/// refer to it weakly.
/// Where objects have several holders, Holder is a shared_ptr. The pool then keeps only what nobody else holds, so that
/// no holder ever sees the data of the object's next use: move your own reference in.
template<class T, class Holder = std::unique_ptr<T>>
class ClientObjectPool {
public:
    ClientObjectPool(int count, bool is_init, int keep_size) : m_MaxSize(count), m_KeepSize(keep_size) {
        if (!is_init || count < 10) return;
        for (int i = 0; i < count; ++i) Delete(Holder(Make()));
    }

    /// The object that came back last, or a new one.
    Holder New() {
        if (m_Pool.empty()) return Make();
        Holder object = std::move(m_Pool.back().object);
        m_Pool.pop_back();
        return object;
    }

    void Delete(Holder object) {
        if (!object) return;
        if constexpr (requires { object->EndLife(); }) object->EndLife();
        if constexpr (requires { object.use_count(); }) {
            if (object.use_count() > 1) return;
        }
        if (std::ssize(m_Pool) >= m_MaxSize) return;
        m_Pool.push_back({std::move(object), TimeAPI::GetTick() + TimerInterval});
    }

    void HeartBeat(std::uint32_t tick) {
        for (auto i = std::ssize(m_Pool); i-- > 0 && std::ssize(m_Pool) > m_KeepSize;)
            if (m_Pool[static_cast<std::size_t>(i)].expiry < tick) m_Pool.erase(m_Pool.begin() + i);
    }

    void CleanUp() { m_Pool.clear(); }

private:
    static constexpr std::uint32_t TimerInterval = 30000;
    struct Idle {
        Holder object;
        std::uint32_t expiry;
    };

    static Holder Make() {
        if constexpr (std::same_as<Holder, std::shared_ptr<T>>)
            return std::make_shared<T>();
        else
            return Holder(new T());
    }

    std::vector<Idle> m_Pool;
    int m_MaxSize;
    int m_KeepSize;
};

} // namespace ClientLogic
