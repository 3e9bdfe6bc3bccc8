/*
 * Supplies components and plain structs whose Fields hand names and values to a visitor, as
 * reading and writing templates needs. Cart gathers numbers, text, nested structs, lists, maps and
 * references in one component, and Seat and Wheel serve as its parts. RegisterTemplateClasses ties
 * the types to their names and makes two methods of Cart callable as operations, so it has to run
 * before those names are used.
 */
#pragma once

#include "base/Enums.h"
#include "base/OrderedMap.h"
#include "engine/Register.h"
#include "engine/assets/Assets.h"
#include "engine/core/Node.h"

// Components with authored members of every kind, for the tests and the fuzzing of templates.
namespace templates {

using namespace engine;

// The gap between 0 and 3 keeps a position in the list from passing for the value.
#define GAITS(X) X(Walk, 0) X(Gallop, 3)
BASE_ENUM(Gait, int, GAITS)

struct Wheel {
    float radius = 0.5f;
    Ref<Node> hub;
    template<class V>
    void Fields(V& v) {
        v("radius", radius);
        v("hub", hub);
    }
};

/// Plain data that several members may share.
struct Cargo {
    std::string label;
    Ref<Node> place;
    // Allows chains of cargo, and one piece may lie below several others.
    std::shared_ptr<Cargo> below;
    template<class V>
    void Fields(V& v) {
        v("label", label);
        v("place", place);
        v("below", below);
    }
};

struct Seat : Component {
    int number = 0;
    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("number", number);
    }
};

struct Cart : Component {
    Gait gait = Gait::Walk;
    bool covered = false;
    std::int8_t axles = 2;
    std::uint64_t plate = 0;
    double weight = 1.5;
    std::string owner = "nobody";
    base::Color color{1, 1, 1, 1};
    Vec3 size = Vec3::One;
    Wheel spare;
    std::vector<Wheel> wheels;
    std::vector<bool> locks;
    std::vector<Ref<Seat>> seats;
    base::OrderedMap<std::string, Ref<Node>> marks;
    // Both may point to the same Cargo, so a copy has to keep one shared object and not make two.
    std::shared_ptr<Cargo> cargo, top;
    Ref<Sprite> crest;
    Ref<Node> next; // may lie outside of the template
    int speed = 7;  // of the running cart

    // The parameter hides the member of the same name: Load(5) on a new cart returns 12 and leaves
    // the member weight at 1.5.
    int Load(int weight) { return speed += weight; }
    void Halt() { speed = 0; }

    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("gait", gait);
        v("covered", covered);
        v("axles", axles);
        v("plate", plate);
        v("weight", weight);
        v("owner", owner);
        v("color", color);
        v("size", size);
        v("spare", spare);
        v("wheels", wheels);
        v("locks", locks);
        v("seats", seats);
        v("marks", marks);
        v("cargo", cargo);
        v("top", top);
        v("crest", crest);
        v("next", next);
        v("speed", speed, base::NotStored());
    }
};

inline void RegisterTemplateClasses() {
    using Classes = base::ClassRegistry;
    // The engine's classes come first, because Seat and Cart name Component as their base.
    RegisterEngine();
    Classes::Register<Wheel>("templates.Wheel");
    Classes::Register<Cargo>("templates.Cargo");
    Classes::Register<Seat>("templates.Seat").Base<Component>();
    Classes::Register<Cart>("templates.Cart")
        .Base<Component>()
        .Operation("Load", &Cart::Load)
        .Operation("Halt", &Cart::Halt);
}

} // namespace templates
