#pragma once

#include "base/Tracked.h"
#include "base/Variant.h"

#include <string>
#include <variant>

class BaseUI;

/// The roots under the canvas, from which panels hang.
enum class UI_LAYER {
    DEFAULT = 0,
    LOADING = 1,
    STORY = 2,
    TOP = 3,
    MIDDLE = 4,
    BOTTOM = 5,
    WORD = 6,
    DIALOG = 7,
    INVALID = 8
};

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

/// Hears of the panel that it asked for, in a later frame as a rule. Null when it could not be had.
class IPanelRequestObject {
public:
    virtual ~IPanelRequestObject() = default;
    virtual base::Life Life() const = 0;
    virtual void OnGetPanel(int type, BaseUI* ui, const base::Variant& par) = 0;
};
