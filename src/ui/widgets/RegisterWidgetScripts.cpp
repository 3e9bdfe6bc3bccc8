/*
 * Offers the list, tween, text and mask widgets to scripts, as named classes of the script state.
 * RegisterWidgetScripts is the way in: it runs the three helpers and then adds the masks itself.
 * Members are bound directly where their signature suits a script; lambdas adapt the rest, for
 * arguments that may be left out, nodes that arrive as AnyNode, and properties that C++ can only
 * set together.
 */
#include "ui/Register.h"
#include "ui/ScriptValues.h"
#include "ui/text/InlineText.h"
#include "ui/widgets/GridAndLoop.h"
#include "ui/widgets/MeshEffects.h"
#include "ui/widgets/RendererMasks.h"
#include "ui/widgets/ScrollWidgets.h"
#include "ui/widgets/TweenMultiPosition.h"

using base::Color;
using base::Vec2;
using base::Vec3;
using Com::Core::UI::UText;

namespace {

// Scripts find functions by these strings, not by the C++ names. A member can be renamed freely
// while its string stays, and a string has to keep its spelling, as in JumpContentPostion, for the
// scripts that use it.
void RegisterLists(script::State& state) {
    // Default arguments aren't part of a function's type, so a plain pointer to SetMaxIndex would
    // demand both values. The lambda takes an optional one and counts a missing isForce as false.
    state.GetClass<GridAndLoop>("GridAndLoop")
        .Function("SetRenderItemFunc", &GridAndLoop::SetRenderItemFunc)
        .Function("SetUnbindReadItemFunc", &GridAndLoop::SetUnbindReadItemFunc)
        .Function("SetMaxIndex", [](GridAndLoop& grid, int count,
                                    std::optional<bool> isForce) { grid.SetMaxIndex(count, isForce.value_or(false)); })
        .Function("SetLoopNum", &GridAndLoop::SetLoopNum)
        .Function("SetAutoLoop", &GridAndLoop::SetAutoLoop)
        .Function("InitList", &GridAndLoop::InitList)
        .Function("RePosition", &GridAndLoop::RePosition)
        .Function("ResetPosition", &GridAndLoop::ResetPosition)
        .Function("MoveToTop", &GridAndLoop::MoveToTop)
        .Function("WrapContent", &GridAndLoop::WrapContent)
        .Function("ForceUpdateItem", &GridAndLoop::ForceUpdateItem)
        .Function("JumpContentIndex", &GridAndLoop::JumpContentIndex)
        .Function("JumpContentPostion", &GridAndLoop::JumpContentPostion)
        .Function("getRealIndex", &GridAndLoop::getRealIndex)
        .Function("GetCenterPositionByRealIndex", &GridAndLoop::GetCenterPositionByRealIndex)
        .Function("UpdateRectsize", &GridAndLoop::UpdateRectsize)
        .Function("FixMaxRectsize", &GridAndLoop::FixMaxRectsize)
        .Function("UpdateItem", [](GridAndLoop& grid, AnyNode item, int index,
                                   int realIndex) { grid.UpdateItem(*item, index, realIndex); })
        .Function("Release", &GridAndLoop::Release);

    // CurrentPage looks like a variable to scripts, but assigning it runs SetCurrentPage.
    state.GetClass<UIPageScroll>("UIPageScroll")
        .Variable("CurrentPage", &UIPageScroll::CurrentPage, &UIPageScroll::SetCurrentPage)
        .Function("Init", &UIPageScroll::Init)
        .Function("SetArraw", &UIPageScroll::SetArraw)
        .Function("NextPage", &UIPageScroll::NextPage)
        .Function("UpdatePages", &UIPageScroll::UpdatePages)
        .Function("UpdateArrow", &UIPageScroll::UpdateArrow)
        .Function("GetFixedPage", &UIPageScroll::GetFixedPage)
        .Function("IsLeftover", &UIPageScroll::IsLeftover)
        .Function("IsRightover", &UIPageScroll::IsRightover)
        .Function("CleanUp", &UIPageScroll::CleanUp)
        .Function("SetVP", &UIPageScroll::SetVP);
}

void RegisterTween(script::State& state) {
    using Tween = TweenMultiPosition;
    // The getters of from and to return the point by value, so changing that copy leaves the tween
    // as it is; a script has to assign the whole point. cachedTransform is given a getter and no
    // setter.
    state.GetClass<Tween>("TweenMultiPosition")
        .Variable(
            "from", [](Tween& tween) -> Vec3 { return tween.From(); },
            [](Tween& tween, Vec3 point) { tween.From() = point; })
        .Variable(
            "to", [](Tween& tween) -> Vec3 { return tween.To(); }, [](Tween& tween, Vec3 point) { tween.To() = point; })
        .Variable("value", &Tween::Value, &Tween::SetValue)
        .Variable("cachedTransform", &Tween::GetNode)
        .Function("Begin",
                  [](AnyNode node, float duration, Vec3 point, std::optional<bool> worldSpace) {
                      // When worldSpace is left out, the shorter call lets Begin apply its own
                      // default, which then needn't be repeated here.
                      return worldSpace ? Tween::Begin(*node, duration, point, *worldSpace)
                                        : Tween::Begin(*node, duration, point);
                  })
        .Function("SetPathNode", &Tween::SetPathNode)
        .Function("SetCurrentValue", &Tween::SetCurrentValue)
        .Function("SetStartToCurrentValue", &Tween::SetStartToCurrentValue)
        .Function("SetEndToCurrentValue", &Tween::SetEndToCurrentValue)
        .Function("PlayPathForward", &Tween::PlayPathForward)
        .Function("PlayPathReverse", &Tween::PlayPathReverse);
}

void RegisterTexts(script::State& state) {
    // The template arguments are what a handler receives: a string, an int and a 64-bit number for
    // this event, the InlineText itself for the next.
    RegisterWidgetEvent<const std::string&, int, std::uint64_t>(state, "HrefClickEvent");
    RegisterWidgetEvent<InlineText*>(state, "OtherClickEvent");
    state.GetClass<InlineText>("InlineText")
        .Variable("OnHrefClick", &EventOf<InlineText, &InlineText::OnHrefClick>)
        .Variable("OnOtherClick", &EventOf<InlineText, &InlineText::OnOtherClick>)
        .Function("ActiveText", &InlineText::ActiveText);
    // The script name spells out the C++ namespace with dots, as QV.Gradient does below.
    state.GetClass<UText>("Com.Core.UI.UText").Variable("onHrefClick", &EventOf<UText, &UText::onHrefClick>);
    state.GetClass<TextSpacing>("TextSpacing")
        .Variable("_textSpacing", &TextSpacing::Spacing, &TextSpacing::SetSpacing);
    // SetColors wants both colours, so each setter passes on the present value of the other.
    // Setting topColor on a new gradient keeps its black bottom. Changing both from a script takes
    // two assignments, and each marks the graphic for a redraw.
    state.GetClass<QV::Gradient>("QV.Gradient")
        .Variable("topColor", &QV::Gradient::TopColor,
                  [](QV::Gradient& gradient, Color top) { gradient.SetColors(top, gradient.BottomColor()); })
        .Variable("bottomColor", &QV::Gradient::BottomColor,
                  [](QV::Gradient& gradient, Color bottom) { gradient.SetColors(gradient.TopColor(), bottom); });
}

} // namespace

// The helpers are local to this file, so a new widget class is reached by scripts only once it is
// added to one of them or here.
void RegisterWidgetScripts(script::State& state) {
    RegisterLists(state);
    RegisterTween(state);
    RegisterTexts(state);
    state.GetClass<UMask>("UMask").Function("UpdateMask", &UMask::UpdateMask);
    // UpdateMask runs CalMaskArea and then UpdateMaterialMaskArea. A script that calls the two
    // itself should keep that order, as the second writes nothing unless a change has been noted.
    state.GetClass<UEffectMask>("UEffectMask")
        .Function("UpdateMask", &UEffectMask::UpdateMask)
        .Function("CalMaskArea", &UEffectMask::CalMaskArea)
        .Function("UpdateMaterialMaskArea", &UEffectMask::UpdateMaterialMaskArea)
        .Function("UpdateEffectMaterial", &UEffectMask::UpdateEffectMaterial)
        .Function("Clean", &UEffectMask::Clean);
}
