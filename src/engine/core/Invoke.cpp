#include "engine/core/Invoke.h"

#include "base/Log.h"
#include "base/Variant.h"
#include "engine/core/Service.h"
#include "engine/core/Time.h"

namespace engine {

namespace {

struct LaterCall {
    Ref<Component> component; // null once the call is done or cancelled
    std::string operation;
    float due;
    float period; // 0 for a single call

    bool Is(const Component& owner, std::string_view name) const {
        return component == &owner && (name.empty() || name == operation);
    }
};

class LaterCalls final : public Component {
public:
    LaterCalls() { Wants(EachFrame); }

    std::vector<LaterCall> calls;

private:
    void OnFrame() override {
        for (std::size_t i = 0, count = calls.size(); i < count; ++i) {
            if (!calls[i].component || Time::Now() < calls[i].due) continue;
            const LaterCall call = calls[i];
            calls[i].due += call.period;
            if (call.period <= 0) calls[i].component = nullptr;
            base::Guard("delayed call", [&] {
                if (!call.component->Call(call.operation))
                    base::Log::Warning(call.component->Name() + " has no operation " + call.operation);
            });
        }
        std::erase_if(calls, [](const LaterCall& call) { return !call.component; });
    }
};

// Components cancel their calls while the program ends, when no node may be made any more.
base::StaticSlot<Ref<LaterCalls>, base::ResetStage::Engine> present;

std::span<LaterCall> Waiting() {
    const Ref<LaterCalls>* calls = present.Peek();
    return calls && *calls ? std::span((*calls)->calls) : std::span<LaterCall>();
}

} // namespace

void Invoke(Component& component, std::string operation, float delay) {
    InvokeRepeating(component, std::move(operation), delay, 0);
}

void InvokeRepeating(Component& component, std::string operation, float delay, float period) {
    present.Get() = &Service<LaterCalls>("DelayedCalls");
    present.Get()->calls.push_back({&component, std::move(operation), Time::Now() + delay, period});
}

void CancelInvoke(const Component& component, std::string_view operation) {
    for (LaterCall& call : Waiting())
        if (call.Is(component, operation)) call.component = nullptr;
}

bool IsInvoking(const Component& component, std::string_view operation) {
    return std::ranges::any_of(Waiting(), [&](const LaterCall& call) { return call.Is(component, operation); });
}

} // namespace engine
