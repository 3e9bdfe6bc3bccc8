#pragma once

#include "base/Delegate.h"
#include "common/objects/Singleton.h"
#include "engine/assets/Assets.h"
#include "engine/physics/Collider.h"

#include <string_view>

/// One white pixel for all who need a plain texture.
class WhiteTexture : public Common::Singleton<WhiteTexture> {
public:
    engine::Texture* WhiteImage();

private:
    base::Ref<engine::Texture> whiteImage;
};

/// Tells when something enters (true) or leaves the trigger of its node.
class DetectCol : public engine::Component {
public:
    base::Delegate<void(bool, engine::Collider&)> callback;

private:
    void OnTriggerEnter(engine::Collider& other) override { callback(true, other); }
    void OnTriggerExit(engine::Collider& other) override { callback(false, other); }
};

/// Says in the designers' language what a class or a field is for. For their tools: the client has no use for it.
struct Description {
    explicit constexpr Description(std::string_view s) : des(s) {}
    std::string_view des;
};
