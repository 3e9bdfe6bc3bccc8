#pragma once

#include "app/boot/Controller.h"
#include "ui/panels/BaseUI.h"

/// A panel that listens to the messages of the facade.
class View : public BaseUI, public IView {
public:
    base::Life Life() const override { return Tracked::Life(); }
    void OnMessage(const Message& /*message*/) override {}
};
