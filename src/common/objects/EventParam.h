#pragma once

#include "base/Math.h"
#include "base/Variant.h"
#include "common/pools/IPoolObject.h"

namespace Com::Event {

/// The arguments of one event. The hub that sends it gives it back to the pool.
class EventParam final : public Common::IPoolObject {
public:
    static std::unique_ptr<EventParam> Creat(int type);
    static std::unique_ptr<EventParam> Creat(int type, base::ObjectRef par);
    static std::unique_ptr<EventParam> Creat(int type, int par);
    static std::unique_ptr<EventParam> Creat(int type, float par);
    static void Recycle(std::unique_ptr<EventParam> param);

    int EventType() const { return m_EventType; }
    void SetEventType(int type) { m_EventType = type; }

    int IntParam = 0, IntParam2 = 0;
    float FloatParam = 0, FloatParam2 = 0;
    base::Vec3 Vector3Param, Vector3Param2;
    bool BoolParam = false, BoolParam2 = false;
    base::ObjectRef ObjectParam;

    void Recycle() override { *this = {}; }

private:
    int m_EventType = 0;
};

} // namespace Com::Event
