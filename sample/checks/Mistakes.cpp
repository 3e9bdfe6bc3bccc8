/*
 * Puts the file before each mistake and throws all of them as one error.
 */
#include "sample/checks/Mistakes.h"

#include "base/Error.h"
#include "base/Files.h"
#include "base/Text.h"

namespace sample {

void Mistakes::Add(const std::string& file, const std::string& what) {
    const std::string own = base::Path(file).filename().string() + ": "; // some readers name it, too
    // For "ui/Hud.lua", the text "Hud.lua: bad" becomes "ui/Hud.lua: bad".
    lines_.push_back(file + ": " + (what.starts_with(own) ? what.substr(own.size()) : what));
}

void Mistakes::Raise() const {
    if (!lines_.empty()) throw base::InvalidOperation(base::Join(lines_, "\n"));
}

} // namespace sample
