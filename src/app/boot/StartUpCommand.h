#pragma once

#include "app/boot/Controller.h"

/// Makes the eight managers of the client. The last one runs the boot.
class StartUpCommand final : public ICommand {
public:
    void Execute(const Message& message) override;
};
