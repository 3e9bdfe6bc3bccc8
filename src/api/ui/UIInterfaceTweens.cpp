// Tweens that scripts aim and start.
#include "api/ui/UIFacades.h"
#include "engine/canvas/Tween.h"
#include "ui/ScriptValues.h"

namespace LuaInterfaces {
namespace {

using namespace engine;
/// What is called at the end, and what it gets.
using OnEnd = std::optional<script::LuaFunction>;
using Param = std::optional<base::Variant>;

void Tell(const OnEnd& func, const Param& param) {
    if (func) param ? func->Call(*param) : func->Call();
}

/// The tween keeps the easing that it has.
void TweenPosition_FromTo(AnyNode comp, float duration, int /*easy_type*/, Vec3 from, Vec3 to, const OnEnd& luaFunc) {
    auto* tween = comp.GetOrAdd<TweenPosition>();
    if (!tween) return;
    tween->from = from;
    tween->to = to;
    tween->duration = duration;
    tween->SetOnFinished([func = luaFunc]() mutable { Tell(std::exchange(func, {}), {}); });
    tween->Restart();
}

void SetTweenPosition(AnyNode go, Vec3 from, Vec3 to, const OnEnd& luaFunc, const Param& param) {
    auto* tween = go.Get<TweenPosition>();
    if (!tween) return;
    tween->from = from;
    tween->to = to;
    tween->SetOnFinished([luaFunc, param] { Tell(luaFunc, param); });
    tween->Restart();
    go->SetActive(true);
}

/// Without `is_load_from` it begins where its last run began; a duration of 0 keeps the one that it has.
void SetTweenSlider(AnyNode go, float from, float to, float duration, bool is_load_from, const OnEnd& luaFunc,
                    const Param& param) {
    auto* tween = go.Get<TweenSlider>();
    if (!tween) return;
    if (is_load_from) tween->from = from;
    tween->origin_from = from;
    tween->to = to;
    if (duration > 0) tween->duration = duration;
    tween->SetOnFinished([tween, luaFunc, param] {
        tween->isActive = false;
        Tell(luaFunc, param);
    });
    tween->Restart();
    tween->isActive = true;
}

} // namespace

void RegisterUITweens(script::Module& facade) {
    facade.Function("TweenPosition_FromTo", &TweenPosition_FromTo)
        .Function("SetTweenPosition", &SetTweenPosition)
        .Function("SetTweenSlider", &SetTweenSlider, [](AnyNode go, float from, float to, bool is_load_from) {
            SetTweenSlider(go, from, to, 0, is_load_from, {}, {});
        });
}

} // namespace LuaInterfaces
