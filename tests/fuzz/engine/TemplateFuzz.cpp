#include "BundleListing.h"
#include "engine/assets/TreeFile.h"
#include "engine/core/Frame.h"
#include "engine/core/Instantiate.h"
#include "engine/device/Input.h"
#include "engine/physics/Physics.h"

using namespace engine;

namespace {

/// A finger drags from the middle of the screen, and casts go through the middle of the world.
void Live() {
    const Vec2 middle{640, 360}, aside{680, 400};
    Frame::Step(0.02f);
    Input::Get().TouchDown(0, middle);
    Frame::Step(0.02f);
    Physics::RayCast({0, 10, 0}, {0, -1, 0});
    Physics::SphereCastAll({0, 0, -10}, 1, {0, 0, 1}, 20);
    Input::Get().TouchMove(0, aside);
    Frame::Step(0.02f);
    Input::Get().TouchUp(0, aside);
    Frame::Step(0.02f);
}

} // namespace

/// Copies the templates of any bundle that can be read, lets them live for some frames, and writes what has become of
/// them.
extern "C" int LLVMFuzzerTestOneInput(const char* data, std::size_t size) {
    Bundle* const bundle = listing::Open({data, size});
    if (!bundle) return 0;
    std::vector<Ref<Node>> copies;
    try {
        for (const Object* object : bundle->LoadAll())
            if (const auto* source = dynamic_cast<const Node*>(object)) copies.push_back(Instantiate(*source));
        Live();
        for (const Ref<Node>& copy : copies)
            if (const Node* root = copy.Get()) WriteTrees({&root, 1});
    } catch (const base::Error&) {
    }
    // The world stays: a new one would cost more than all of the above.
    for (const Ref<Node>& copy : copies) DestroyNow(copy);
    bundle->Unload(true);
    Frame::Step(0.02f);
    return 0;
}
