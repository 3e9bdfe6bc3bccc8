// What players type.
#include "api/ui/UIFacades.h"
#include "ui/ScriptValues.h"
#include "ui/text/InputText.h"
#include "ui/widgets/UIAndroidInput.h"

namespace LuaInterfaces {
namespace {

using namespace engine;

// Field text is held in keyboard form. It is converted on the way out here and back in
// SetInputText, so scripts should use this pair together. A missing field reads as an empty
// string.
std::string GetInputText(InputField* input) { return input ? InputText::KeyboardToText(input->GetText()) : ""; }

void SetInputText(InputField* input, std::string_view msg) {
    if (input) input->SetText(InputText::TextToKeyboard(msg));
}

/// Who listened to the field before hears no more.
void UIInputLimit_SetLimit(InputField* input, int limit_num) {
    if (!input) return;
    // The clearing also removes listeners that scripts added with InputField_OnValueChanged, so a
    // limit has to be set before those are hooked up.
    input->onValueChanged = {};
    input->onValueChanged.Add([input = Ref<InputField>(input), limit_num](const std::string& text) {
        // The limit is applied after each change by writing the shortened text back into the
        // field.
        input->SetText(InputText::Limit(text, limit_num));
    });
}

/// For each line on the screen, the number of its paragraph.
void MeshText_GetLineInfo(MeshText* input, script::LuaTable lua_table) {
    if (!input || !lua_table) return;
    const TextLayout layout = input->Layout();
    const std::span characters(layout.Characters());
    // Paragraphs count from 0, while number is raised before use so that the script table starts
    // at 1.
    int paragraph = 0, number = 0;
    for (const TextLayout::Line& line : layout.Lines()) {
        lua_table.Push(++number, paragraph);
        // Both the start and the count are clamped to the characters that exist, since subspan and
        // first must not reach past the end. With 7 characters, a line that starts at 5 and counts
        // 4 is cut to the last 2.
        const auto rest = characters.subspan(std::min(static_cast<std::size_t>(line.first), characters.size()));
        const auto own = rest.first(std::min(static_cast<std::size_t>(line.count), rest.size()));
        // The newline belongs to the line it ends, so the count rises only after that line was
        // pushed. For "ab\ncd" laid out as two lines, the first gets 0 and the second 1; a line
        // that merely wraps has no newline, and the next one keeps its number.
        if (std::ranges::find(own, u'\n', &TextLayout::Character::code) != own.end()) ++paragraph;
    }
}

} // namespace

void RegisterUIInput(script::Module& facade) {
    // The conversions are registered straight from InputText, so scripts can also convert text
    // that is in no field.
    facade.Function("TextToKeyboard", &InputText::TextToKeyboard)
        .Function("KeyboardToText", &InputText::KeyboardToText)
        .Function("GetUtf8Len", &InputText::GetUtf8Len)
        .Function("GetUtf8ByAscii", &InputText::GetUtf8ByAscii)
        .Function("ConvertSpace", &InputText::ConvertSpace)
        .Function("GetInputText", &GetInputText)
        .Function("SetInputText", &SetInputText)
        .Function("UIInputLimit_SetLimit", &UIInputLimit_SetLimit)
        .Function("SetAndroidInput", [](AnyNode input) { input.GetOrAdd<UIAndroidInput>(); })
        .Function("ShowEdit", &UIAndroidInput::ShowEdit)
        .Function("ShowEdit_End", &UIAndroidInput::ShowEdit_End)
        .Function("MeshText_GetLineInfo", &MeshText_GetLineInfo);
    // Fonts and their shaders need no mending here.
    for (const char* name : {"FixShader", "FixFontAsset", "FixSpriteAsset"})
        facade.Function(name, [](const base::ObjectRef&) {});
}

} // namespace LuaInterfaces
