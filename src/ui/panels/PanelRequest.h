#pragma once

#include "base/Enums.h"
#include "base/Tracked.h"
#include "base/Variant.h"

#include <string>
#include <variant>

class BaseUI;

/// The roots under the canvas, from which panels hang.
#define UI_LAYERS(X)                                                                                                   \
    X(DEFAULT, 0)                                                                                                      \
    X(LOADING, 1)                                                                                                      \
    X(STORY, 2)                                                                                                        \
    X(TOP, 3)                                                                                                          \
    X(MIDDLE, 4)                                                                                                       \
    X(BOTTOM, 5)                                                                                                       \
    X(WORD, 6)                                                                                                         \
    X(DIALOG, 7)                                                                                                       \
    X(INVALID, 8)
BASE_ENUM(UI_LAYER, int, UI_LAYERS)

/// Names a kind of panel: its name, or its number in the table "UIRes".
class PanelKey {
public:
    PanelKey(int panelType) : key_(panelType) {}
    PanelKey(std::string name) : key_(std::move(name)) {}
    PanelKey(const char* name) : key_(std::string(name)) {}

    const std::string* Name() const { return std::get_if<std::string>(&key_); }
    /// -1 for a name.
    int Type() const { return Name() ? -1 : std::get<int>(key_); }
    std::string Print() const { return Name() ? *Name() : std::to_string(Type()); }

private:
    std::variant<int, std::string> key_;
};

/// Hears of the panel that it asked for, in a later frame as a rule.
class IPanelRequestObject {
public:
    virtual ~IPanelRequestObject() = default;
    virtual base::Life Life() const = 0;
    virtual void OnGetPanel(int type, BaseUI* ui, const base::Variant& par) = 0;
};
