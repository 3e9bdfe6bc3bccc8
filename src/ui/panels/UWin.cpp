/*
 * Builds a title bar, a window and an alert out of plain controls, measured by the screen as it is
 * at that moment. UWin makes its background and title bar and ties the bar's button to CloseWin.
 * UAlert::Show then fills in texts and buttons, so the window must be initialized before it. A
 * click stores the label, runs the callback and closes the window.
 */
#include "ui/panels/UWin.h"

#include "engine/device/Device.h"

using namespace engine;

namespace {

Vec2 ScreenSize() { return {static_cast<float>(Screen::Get().width), static_cast<float>(Screen::Get().height)}; }

template<class T>
T* AddPart(Node* parent, T* part, Vec2 size, Vec2 place) {
    BaseUI::AddChild(part->GetNode(), parent);
    BaseUI::SetSizeDelta(part->GetNode(), size.x, size.y);
    BaseUI::SetPosition(part->GetNode(), place.x, place.y);
    return part;
}

} // namespace

void UPanelTitle::Initialize() {
    BaseUI::Initialize();
    const auto [width, height] = ScreenSize();
    // Places count from the middle: on a screen 720 high the centre lies at (720 - 45) / 2 =
    // 337.5, which puts the upper edge at 360, the top.
    background = AddPart(GetNode(), CreateUI<Image>(), {width, 45}, {0, (height - 45) / 2});
    background->SetColor({0.5f, 0.5f, 0.5f, 1});
    forground = AddPart(GetNode(), CreateUI<Image>(), {width, 40}, {0, (height - 40) / 2});
    forground->SetColor({1, 0.92f, 0.016f, 1});
    textField = AddPart(GetNode(), CreateUI<Text>(), {160, 30}, {0, (height - 30) / 2});
    textField->SetStyle({.alignment = TextAnchor::MiddleRight});
    closeBtn = AddPart(GetNode(), CreateUI<Button>("X"), {40, 40}, {(width - 40) / 2, (height - 40) / 2});
}

void UWin::Initialize() {
    if (IsInitialize) return;
    BaseUI::Initialize();
    panelBackground = AddPart(GetNode(), CreateUI<Image>(), ScreenSize(), {});
    titlePanel = CreateUI<UPanelTitle>();
    AddChild(titlePanel->GetNode(), GetNode());
    // The button is made in the title bar's own Initialize, which must have run by now.
    titlePanel->closeBtn->onClick.Add({this, &UWin::CloseWin});
}

void UWin::CloseWin() {
    SetRender(false);
    RemoveChild(GetNode());
}

void UAlert::Show(const std::string& title, const std::string& content, std::vector<std::string> labels,
                  CallBack callback, Type type) {
    _type = type;
    _callback = std::move(callback);
    SetTitle(title);
    titlePanel->ShowClose(false);
    if (!_noticeText) _noticeText = AddPart(GetNode(), CreateUI<Text>(), ScreenSize() / 2, {});
    _noticeText->SetText(content);
    if (labels.empty()) labels = {OK};
    AddButtons(labels);
}

void UAlert::AddButtons(const std::vector<std::string>& labels) {
    const float screen = ScreenSize().x, count = static_cast<float>(labels.size());
    // Show may be called again, so the buttons of the earlier message go first.
    for (const auto& earlier : std::exchange(_btnArr, {})) RemoveChild(earlier.Get());
    float index = 0;
    for (const std::string& label : labels) {
        Button* button = CreateUI<Button>(label);
        AddChild(button->GetNode(), GetNode());
        const float width = button->GetNode()->GetRect()->Size().x;
        // PosX counts a left edge from the left of the screen, the position a centre from its
        // middle. Two buttons of width 200 on 1000 have their edges at 200 and 600, which become
        // -200 and 200.
        SetPosition(button->GetNode(), PosX(screen, width, index, count) - (screen - width) / 2, -200);
        _btnArr.push_back(button->GetNode());
        button->onClick.Add(base::Delegate<void()>::Guarded(this, [this, label] { OnButtonClick(label); }));
        ++index;
    }
}

void UAlert::OnButtonClick(const std::string& label) {
    _clickBtnName = label;
    // Taken out before the call, so that it can't run twice for one Show. The label is stored
    // earlier, for a callback that asks ClickedButton.
    std::exchange(_callback, {})();
    CloseWin();
}
