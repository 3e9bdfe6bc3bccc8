// What the guide shows. The scripts draw it; here is decided what, and where.
#include "base/Text.h"
#include "common/text/Convert.h"
#include "common/time/Timer.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Tween.h"
#include "engine/core/Time.h"
#include "guide/WizardManager.h"
#include "guide/WizardOperationBase.h"
#include "logic/support/Debug.h"
#include "presentation/stages/WorldAccess.h"
#include "resources/tables/LangConfig.h"
#include "script/host/UIEventManager.h"
#include "ui/panels/BaseUI.h"
#include "ui/panels/PanelManager.h"
#include "ui/panels/UICamera.h"
#include "ui/panels/UIGameObjectPool.h"
#include "ui/widgets/EventTriggerListener.h"
#include "world/roles/Player.h"
#include "world/roles/RoleManager.h"
#include "world/story/StoryManager.h"

using namespace engine;
using ClientLogic::Debug;
using Com::Manager::UIEventManager;
using Utility::Convert;
using enum Com::Define::UI_EVENT_TYPE;

namespace {

// Counted from 0, Retry lets 21 waits pass (0 to 20) before it gives up. At RetrySeconds each that
// is about 10.5 seconds, and longer if the screen is covered meanwhile.
constexpr int MaxRetries = 20;
constexpr float RetrySeconds = 0.5f;

/// The parameter of a display: "ui=BagPanel,Close;size=80,40;arrow=2".
struct Display {
    explicit Display(std::string_view param);

    // Empty, or at least two entries, since the constructor takes no shorter list. Name and
    // ElementOf index into it unchecked, so callers ask for ui.empty() first.
    std::vector<std::string> ui; // panel, element, and what a click is reported as
    Vec2 pos, offset, size;
    float rot = 0, delay = 10;
    int type = 0, arrow = 0, layer = 1001, effect = -1;
    bool blank = true, isAuto = true;
    std::string desc;
    std::string highlight = "1"; // 1 waits for a click, 2 for nothing, 3 for a press

    bool WaitsForTap() const { return highlight == "1" || highlight == "3"; }
    /// What a tap on the element is reported as.
    const std::string& Name() const { return ui[ui.size() > 2 ? 2 : 0]; }
    std::string Uid() const { return WaitsForTap() ? Name() : ""; }
};

/// Where the element lies on the canvas, or will lie as soon as its panel has slid or grown into place.
Vec2 PlaceOf(const Node& element) { return UICamera::PlaceOnCanvas(TweenPosition::PlaceAtRest(element)); }

/// A text may have one part for each job.
std::string Description(int textID) {
    // Of "a$b$c" a player with job 1 gets "b". Without a player, or for a job past the last part,
    // the text comes back whole, separators included.
    const std::string& text = Man::Localization().GetString(textID);
    const std::vector<std::string> byJob = base::Split(text, "$");
    const Role* player = Client::CurrentRole();
    return player && player->JopType() < byJob.size() ? byJob[player->JopType()] : text;
}

// A repeated key overrides the earlier one, an unknown key is ignored, and an entry that isn't one
// key and one value is skipped. "ui=BagPanel,Close;size=80,40;arrow=2" sets those three; blank and
// auto stay true, highlight stays "1" and delay stays 10.
Display::Display(std::string_view param) {
    for (const std::string_view entry : base::SplitAny(param, ";")) {
        const std::vector<std::string_view> pair = base::SplitAny(entry, "=", true);
        if (pair.size() != 2) continue;
        const std::string_view key = pair[0], value = pair[1];
        const std::vector<std::string> list = base::Split(value, ",");
        const auto whole = [&](std::size_t i) { return static_cast<float>(Convert::ToInt(list[i])); };
        if (key == "pos" && list.size() == 2) pos = {whole(0), whole(1)};
        if (key == "offset" && list.size() == 2) offset = {whole(0), whole(1)};
        if (key == "size" && list.size() == 2) size = {whole(0), whole(1)};
        if (key == "rot" && list.size() == 1) rot = whole(0);
        if (key == "ui" && list.size() >= 2) ui = list;
        if (key == "desc") desc = Description(Convert::ToInt(value));
        if (key == "type") type = Convert::ToInt(value);
        if (key == "arrow") arrow = Convert::ToInt(value);
        if (key == "layer") layer = Convert::ToInt(value);
        if (key == "effect") effect = Convert::ToInt(value);
        if (key == "blank") blank = value == "1";
        if (key == "auto") isAuto = value == "1";
        if (key == "highlight") highlight = value;
        if (key == "delay") delay = value.empty() ? 0 : Convert::ToFloat(value);
    }
}

BaseUI* PanelNamed(const std::string& name) {
    const PanelManager* panels = PanelManager::Current();
    return panels ? panels->GetPanel(name) : nullptr;
}

/// Null in a panel that is closed.
Node* ElementOf(const Display& display) {
    // Needs a display whose ui isn't empty. An element hidden inside an open panel is still
    // returned, which ShowEffect accepts; one that is being destroyed counts as gone.
    BaseUI* panel = PanelNamed(display.ui[0]);
    Node* element =
        panel && UIGameObjectPool::IsShown(*panel->GetNode()) ? panel->GetWizardObject(display.ui[1]) : nullptr;
    return element && !element->IsDoomed() ? element : nullptr;
}

/// Null unless the player can see it.
Node* VisibleElementOf(const Display& display) {
    Node* element = ElementOf(display);
    return element && UIGameObjectPool::IsShown(*element) ? element : nullptr;
}

/// Then the player can't do what the guide waits for.
bool IsScreenCovered() { return PanelManager::IsLoadShown() || StoryManager::IsTelling(); }

// An order of 0 stands for a canvas without a sorting of its own before Highlight lifted it. It
// must stop overriding, or it would no longer follow its parent's order.
void Restore(Canvas* canvas, int order) {
    if (!canvas) return;
    canvas->sortingOrder = order;
    if (order == 0) canvas->overrideSorting = false;
}

// The arguments are those of the moment the hook was set. If another highlight has taken over
// since, only this canvas goes back to its order and the other stays lit. TapElement comes last: a
// step that it starts takes the screen anew, which stops the timer begun by AwaitAnswer. The other
// way round, that timer would close the new display after three seconds.
void OnHighlightUsed(Canvas* canvas, const std::string& uid, int order) {
    WizardManager& guide = base::Deref(Man::Wizard(), "guide");
    guide.ClearAutoClick();
    if (guide.IsAutoHide(canvas, uid)) {
        Restore(canvas, order);
    } else {
        guide.HideHighlight(true);
        guide.Holds().AwaitAnswer(); // or a tap that brings nothing would leave the player before the mask
    }
    guide.TapElement(uid);
}

/// Lifts the element above the mask, where it takes touches. Returns what lets go of it again.
base::Delegate<void()> Highlight(Node& element, const Display& display, EventTriggerListener::Once& hook) {
    WizardManager& guide = *Man::Wizard();
    guide.HideHighlight(true); // first: it may be the same element, whose own order is wanted
    const base::Ref<Canvas> canvas = element.GetOrAdd<Canvas>();
    const int order = canvas->overrideSorting ? canvas->sortingOrder : 0;
    const std::string uid = display.Uid();
    guide.SetHighlight(&element, canvas.Get(), uid, order);
    canvas->overrideSorting = true;
    canvas->sortingOrder = display.layer;
    element.GetOrAdd<GraphicRaycaster>();
    if (!display.WaitsForTap()) return {};
    const bool byClick = display.highlight == "1";
    if (byClick) guide.StartAutoClick(display.delay);
    hook = EventTriggerListener::AddOnce(element, byClick ? PointerKind::Click : PointerKind::Down,
                                         [=] { OnHighlightUsed(canvas.Get(), uid, order); });
    return [=, node = Ref<Node>(&element), own = hook] {
        EventTriggerListener::Remove(node.Get(), own);
        // The automatic click is stopped only while this highlight is the current one. Otherwise
        // the timer already belongs to a later highlight, which would lose its click.
        if (Man::Wizard() && !Man::Wizard()->IsAutoHide(canvas.Get(), uid)) Man::Wizard()->ClearAutoClick();
    };
}

} // namespace

bool WizardOperationBase::Retry(bool realTime) {
    if (retries_ > MaxRetries) return false;
    Wait(RetrySeconds, realTime, [this] {
        // While a loading screen or a story covers the panel the tries go on uncounted, so a long
        // load doesn't use them up.
        if (!IsScreenCovered()) ++retries_;
        Perform();
    });
    return true;
}

void WizardOperationBase::ShowWizard() {
    constexpr Vec2 Margin{30, 30};
    Display display(param);
    Node* element = display.ui.empty() ? nullptr : VisibleElementOf(display);
    if (!display.ui.empty() && !element) {
        // The mask of an earlier step would keep the player from opening the panel.
        WizardHolds& holds = Man::Wizard()->Holds();
        // Only after a counted retry: on the first try the mask stays, and also while the screen
        // has been covered from the start. A hold taken in frame since_ or later is left alone.
        if (retries_ > 0 && holds.IsHeldSinceBefore(WizardHolds::Screen, since_)) holds.Free(WizardHolds::Screen);
        // Name and not Uid, because Uid is empty for highlight "2" and only a tap on the screen
        // would be reported.
        if (!Retry(true)) Man::Wizard()->TapElement(display.Name()); // the guide has to go on
        return;
    }
    // Without a mask it is in nobody's way, and stays until the guide takes it away.
    if (!(display.blank ? Man::Wizard()->Holds().TakeUntilTap(guide_) : Take(WizardHolds::Screen))) return;
    if (PanelManager* panels = display.blank ? PanelManager::Current() : nullptr) panels->InterruptTouch();
    if (element) {
        if (display.WaitsForTap() || display.highlight == "2") {
            std::exchange(unhook_, {})();
            unhook_ = Highlight(*element, display, hook_);
            lifted_ = element->Get<Canvas>();
            Watch();
        }
        // A position of 0,0 counts as not given and is filled in from the element. So is a size of
        // 0,0, as the element's own size plus Margin: 80 by 40 becomes 110 by 70. An element
        // without a rect leaves the size at zero.
        if (display.pos == Vec2()) display.pos = PlaceOf(*element);
        const Vec2 own = element->GetRect() ? element->GetRect()->Size() : Vec2();
        if (display.size == Vec2() && own != Vec2()) display.size = own + Margin;
    }
    UIEventManager::Raise(UI_EVENT_WIZARD_OPEN, true, display.type, display.blank, display.desc, display.pos.x,
                          display.pos.y, display.rot, display.offset.x, display.offset.y, display.size.x,
                          display.size.y, base::Variant(), display.arrow, display.layer, display.isAuto, display.delay);
}

// Looks again every half second of real time, and ends its chain once the highlight is used,
// hidden or replaced. Otherwise it waits on, or draws the step anew through ShowWizard, which
// starts the next watch when it finds the element.
void WizardOperationBase::Watch(bool isOtherMap) {
    Wait(RetrySeconds, true, [this, isOtherMap] {
        WizardManager& guide = *Man::Wizard();
        const Display display(param);
        if (guide.IsAutoHide(lifted_.Get(), display.Uid())) return; // used, hidden or replaced
        const Node* element = VisibleElementOf(display);
        const bool isDeaf = display.WaitsForTap() && hook_.expired(); // scripts have set its handlers anew
        const bool isShown = element && element == guide.Highlighted() && !isOtherMap && !isDeaf;
        // isOtherMap stays true once a loading screen has been seen. The watch goes on while that
        // is up; at the first look afterwards isShown is false even if the same element is still
        // lit, so the step is drawn again.
        if (IsScreenCovered() || isShown) return Watch(isOtherMap || PanelManager::IsLoadShown());
        if (!element) guide.Holds().Free(WizardHolds::Screen); // its mask would have an empty hole
        ShowWizard();
    });
}

void WizardOperationBase::ShowEffect() {
    Display display(param);
    if (!display.ui.empty()) {
        const Node* element = ElementOf(display);
        if (!element) {
            Retry(false);
            return;
        }
        if (display.pos == Vec2()) display.pos = PlaceOf(*element);
    }
    if (!Man::Wizard()->Holds().TakeForEffect(guide_)) return;
    const base::Variant none;
    // Same argument order as in ShowWizard. The five empty values after the position stand for
    // rotation, offset and size, and the effect goes where ShowWizard passes an empty value.
    // Leaving one out would shift it.
    UIEventManager::Raise(UI_EVENT_WIZARD_OPEN, true, WizardUIType::EFFECT, none, none, display.pos.x, display.pos.y,
                          none, none, none, none, none, display.effect);
}

/// "panel,element,mode,…": 0 opens or locks the element, 1 announces a new function, 2 an activity.
void WizardOperationBase::UnlockUI() const {
    const std::vector<std::string> parts = Parts();
    const int mode = parts.size() < 3 ? 1 : Convert::ToInt(parts[2]);
    if (mode == 0) {
        // "BagPanel,Close,0,1" opens the element. Without a fourth part, or with anything but "1"
        // there, it is locked.
        const bool isActive = parts.size() > 3 && parts[3] == "1";
        Man::Wizard()->SetUnlockActive(parts[0], parts[1], isActive);
        Man::Wizard()->SaveUnlock(parts[0], parts[1], isActive);
    } else if (mode == 1) {
        OnShowAni(parts);
    } else if (mode != 2) {
        Debug::LogError("========暂不支持此方式解锁UI，类型ID:", mode);
    } else if (parts.size() >= 5) {
        UIEventManager::Raise(UI_EVENT_UNLOCK_ACTIVITY, Convert::ToInt(parts[3]), Convert::ToInt(parts[4]));
    }
}

/// "panel,element,1,style,id,text", then "extra", or "x,y", or "x,y,extra". Styles: 1 skill, 2 weapon, 3 function.
void WizardOperationBase::OnShowAni(const std::vector<std::string>& parts) const {
    const std::string style = parts.size() > 3 ? parts[3] : "";
    int id = 0, extra = 0;
    std::string text;
    Vec2 pos;
    if (style != "1" && style != "2" && style != "3") {
        Debug::LogWarning("======== 引导配置错误，Unlock无法识别此类型解锁样式（1技能2武器3功能）：", param, " ->",
                          base::Join(parts, ","));
    } else if (parts.size() < 6) {
        Debug::LogWarningFormat("======== 引导配置错误，Unlock样式2，类型{0}参数个数必须为{1}个：{2}", style,
                                style == "1" ? 8 : 7, base::Join(parts, ","));
    } else {
        id = Convert::ToInt(parts[4]);
        text = parts[5];
        if (parts.size() == 8) pos = {Convert::ToFloat(parts[6]), Convert::ToFloat(parts[7])};
        if (parts.size() == 7 || parts.size() == 9) extra = Convert::ToInt(parts.back());
    }
    BaseUI* panel = pos == Vec2() && parts.size() >= 3 ? PanelNamed(parts[0]) : nullptr;
    if (const Node* element = panel ? panel->GetWizardObject(parts[1]) : nullptr) pos = PlaceOf(*element);
    UIEventManager::Raise(UI_EVENT_NEW_FUNCTION_OPEN, true, style, id, text, pos.x, pos.y, extra);
}

// The tap is reported first and may change what is lit, so currentGo is read afterwards.
// OnTapOnLit gets the frame too, and passes over a mask that was taken in or after the frame in
// which the finger went down.
void WizardManager::TapScreen(int landed) {
    Tap(landed, {});
    const Node *lit = currentGo.Get(), *tapped = lit ? Canvas::HitAt(Pointers::Get().Position()).node : nullptr;
    if (tapped && (tapped == lit || tapped->IsBelow(lit))) holds_.OnTapOnLit(landed);
}

void WizardManager::SetHighlight(Node* go, Canvas* canvas, std::string uid, int order) {
    HideHighlight(true);
    currentGo = go;
    currentCanvas = canvas;
    currentUid = std::move(uid);
    currentOrder = order;
}

Node* WizardManager::Highlighted() const { return currentGo.Get(); }

// With `clear` false only the sorting goes back and the record stays, so that OnHighlightUsed
// still finds its canvas and uid current when the automatic click arrives.
void WizardManager::HideHighlight(bool clear) {
    Restore(currentCanvas.Get(), currentOrder);
    if (!clear) return;
    currentGo = nullptr;
    currentCanvas = nullptr;
    currentUid.clear();
    ClearAutoClick();
}

// True when this highlight is no longer the current one. The uid is compared as well, since a
// later step may light the same canvas under another name.
bool WizardManager::IsAutoHide(const Canvas* canvas, const std::string& uid) const {
    return currentCanvas != canvas || currentUid != uid;
}

void WizardManager::StartAutoClick(float delay) {
    ClearAutoClick();
    const auto click = [this] {
        HideHighlight(false);
        if (currentGo) Pointers::Click(currentGo.Get());
    };
    // The delay starts over while the screen is covered: with 10 seconds, a loading screen that
    // comes up after 8 is followed by a full 10 more.
    autoTimer = holds_.Wait(delay, click, &IsScreenCovered);
}

void WizardManager::ClearAutoClick() {
    if (autoTimer) autoTimer->Cleanup();
}

void WizardManager::AutoClick() {
    if (!currentUid.empty()) Report(WizardConditionType::OnClickUI, currentUid);
    Report(WizardConditionType::OnClickScreen);
}
