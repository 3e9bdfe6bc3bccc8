#pragma once

#include "engine/core/Node.h"

#include <string>

namespace engine {

/// Plain controls for windows that are built in code. Each comes as a node of the UI layer at the top of the tree, with
/// its parts below and connected.
struct DefaultControls {
    static Node* Button(const std::string& label);
    static Node* Image();
    static Node* RawImage();
    static Node* Text(const std::string& text);
    static Node* InputField();
    static Node* Slider();
    static Node* Toggle();
};

} // namespace engine
