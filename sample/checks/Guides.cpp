/*
 * Checks what guides point at. From an operation with "ui=" it takes a panel and perhaps a widget;
 * the panel has to be in the given table, and only then is the widget looked for in the text of
 * the scripts.
 */
#include "sample/checks/Guides.h"

#include "base/Format.h"
#include "base/Text.h"
#include "sample/checks/Levels.h"

namespace sample {

namespace {

/// Whether a screen may have given some widget that name. One that a script works out may be any.
bool IsNamed(const std::string& widget, const std::string& scripts) {
    constexpr std::string_view Call = "AddGameObject(";
    for (std::size_t at = scripts.find(Call); at != std::string::npos; at = scripts.find(Call, at)) {
        at = scripts.find_first_not_of(" \n", at + Call.size());
        const char quote = at == std::string::npos ? 0 : scripts[at];
        // The closing quote belongs to the comparison, so Quest isn't found in 'QuestList'.
        // Without an opening quote the name is worked out, and any widget may be meant.
        if ((quote != '\'' && quote != '"') || scripts.compare(at + 1, widget.size() + 1, widget + quote) == 0)
            return true;
    }
    return false;
}

} // namespace

void CheckGuides(const std::string& file, const engine::Json& guides, const PanelParts& panels,
                 const std::string& scripts, Mistakes& mistakes) {
    const auto check = [&](const engine::Json& operations) {
        for (const engine::Json& operation : operations) {
            const std::string text = operation.get<std::string>();
            const std::size_t start = text.find("ui=");
            if (start == std::string::npos) continue;
            // From "open(ui=HudPanel,Quest)" this takes the 14 characters from 8 on,
            // "HudPanel,Quest". With neither ; nor ) the length is huge, and substr stops at the
            // end.
            const auto names = base::Split(text.substr(start + 3, text.find_first_of(";)", start) - start - 3), ",");
            if (!panels.contains(names[0]))
                mistakes.Add(file, base::Format("{0}: there is no panel {1} in the table UIRes", text, names[0]));
            else if (names.size() > 1 && !IsNamed(names[1], scripts))
                mistakes.Add(file, base::Format("{0}: no script names a widget {1} by AddGameObject", text, names[1]));
        }
    };
    for (const char* member : {"wizard", "preActions", "exitActions", "interruptAction"})
        EachMember(guides, member, check);
}

} // namespace sample
