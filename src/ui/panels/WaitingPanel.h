#pragma once

#include "ui/panels/BaseUI.h"

/// Tells that something is on its way.
class WaitingPanel final : public BaseUI {
public:
    void Show() { GetNode()->SetLocalPosition({}); }
    void Hide() { GetNode()->SetLocalPosition({0, 0, -30000}); }
};
