/*
 * Supplies the tables and templates from which avatars with a body and animations can be made.
 * AddTables writes the rows for models, animator states and actions, and AddBody builds a matching
 * template in code. The two halves meet in the shared controller name and the list of states, so a
 * change to either reaches both.
 */
#include "support/game/TestModels.h"

#include "base/Format.h"
#include "engine/render/Renderer.h"
#include "support/logic/ConfigTables.h"
#include "world/body/RoleModelInfo.h"

using engine::Node;

namespace {

// AddTables hashes this name for the key of the "AnimatorState" row, and AddBody gives it to the
// controller.
constexpr const char* ControllerName = "moves";
constexpr struct {
    const char* name;
    int milliseconds;
    bool loop;
} States[] = {{"idle", 1000, true}, {"run", 1000, true}, {"attack", 500, false}, {"die", 2000, false}};

// Numbers the parameters from 0 and puts a 0 before a vector: "idle;200;(0,1000,0)" becomes
// "0=idle;1=200;2=0(0,1000,0)". Without parameters the cell is "-".
std::string Line(const ActionRow& row) {
    std::vector<std::string> entries;
    for (const std::string& value : base::Split(row.params, ";", false))
        entries.push_back(std::to_string(entries.size()) + (value[0] == '(' ? "=0" : "=") + value);
    return base::Format("{0} {1} {2} {3} {4} {5} {6} {7} {8} {9} {10} {11}\n", row.id, row.type, row.length, row.layer,
                        row.start, row.end, int(row.main), int(row.autoEnd), int(row.loop), row.loopCount, row.mask,
                        entries.empty() ? "-" : base::Join(entries, ";"));
}

engine::Renderer* AddMesh(Node& node) {
    auto* mesh = node.Add<engine::MeshRenderer>();
    mesh->SetSharedMaterial(engine::NewAsset<engine::Material>());
    return mesh;
}

} // namespace

void TestModels::AddTables(ConfigTables& tables, const std::vector<ActionRow>& moreActions) {
    // These numbers repeat the enumerators of Model, Body and Stage as plain text, so a change
    // there has to be made here too.
    tables.Add("CharacterModel", R"(
        INT INT      SET             SET                SET           SET       SET                    SET    INT
        ID  PrefabID UIPos           Weapon1            Weapon2       DieAction BindPos                Voice  FootStep
        7   501      1=0(0,2500,0)   1=1001;2=1002      1=1011;2=1012 1=1004    1=1(150,0,-50,0,9000,0) 1=70  1
        8   502      -               1=1001;2=1002      -             1=1004    -                      -      0
        9   503      -               1=1001;2=1002      -             -         -                      -      0)");

    std::string states;
    int animationID = 0;
    // Each state becomes its hashed name with a number counted from 1, its milliseconds and its
    // loop flag: "attack" ends in "=0(3,500,0)".
    for (const auto& [name, milliseconds, loop] : States)
        states += base::Format("{0}{1}=0({2},{3},{4})", states.empty() ? "" : ";", base::StringHash(name),
                               ++animationID, milliseconds, int(loop));
    tables.Add("AnimatorState", base::Format("INT SET\nID State\n{0} {1}", base::StringHash(ControllerName), states));

    constexpr int PlayAnimation = 1, MainLayer = 1;
    // The first parameter names a state of the list above. The attack's length of 0.5 equals its
    // clip of 500 ms.
    std::vector<ActionRow> rows = {
        {Idle, PlayAnimation, "idle;200", 0, MainLayer},      {Run, PlayAnimation, "run;200", 0, MainLayer},
        {Attack, PlayAnimation, "attack;0", 0.5f, MainLayer}, {Die, PlayAnimation, "die;0", 0, MainLayer},
        {ArmedIdle, PlayAnimation, "idle;200", 0, MainLayer}, {ArmedRun, PlayAnimation, "run;200", 0, MainLayer}};
    rows.insert(rows.end(), moreActions.begin(), moreActions.end());
    std::string actions = "INT INT FLOAT BYTE FLOAT FLOAT BOOL BOOL BOOL INT INT SET\n"
                          "ID ActionType Length Layer Start End Main AutoEnd Loop LoopCount Mask ActionParam\n";
    for (const ActionRow& row : rows) actions += Line(row);
    tables.Add("Actions", actions, true);
}

Node* TestModels::AddBody(TestAssets& assets, int id, TestAssets::When when) {
    // With AtOnce the template is loaded while still empty. The parts added below show all the
    // same, because the manager was given this very node and not a copy.
    Node* body = assets.Template(id, "body" + std::to_string(id), when);
    auto* controller = engine::NewAsset<engine::AnimatorController>();
    controller->SetName(ControllerName);
    for (const auto& [name, milliseconds, loop] : States) {
        auto* clip = engine::NewAsset<engine::AnimationClip>();
        // The list holds milliseconds, the clip seconds: 500 gives 0.5.
        clip->length = static_cast<float>(milliseconds) / 1000;
        clip->loop = loop;
        controller->states.push_back({name, clip});
    }
    body->Add<engine::Animator>()->SetController(controller);

    // Makes a named child of the body; the place is relative to the body.
    const auto point = [&](const char* name, base::Vec3 place) {
        Node* node = Node::Create(name, body);
        node->SetLocalPosition(place);
        return node;
    };
    auto* model = body->Add<RoleModelInfo>();
    model->allRenderers = {AddMesh(*point("skin", {}))};
    model->effectPoints.Add(CHILD_EFFECT_POINT::HEAD, point("head", {0, 2, 0}));
    model->effectPoints.Add(CHILD_EFFECT_POINT::ASS, point("seat", {0, 1, 0}));
    model->armPoints.Add(CHILD_ARM_POINT::RIGHT_HAND, point("hand", {0.5f, 1, 0}));
    model->armPoints.Add(CHILD_ARM_POINT::BACK, point("back", {0, 1.5f, -0.25f}));
    model->rightFootTrans = {point("foot", {0.25f, 0, 0})};
    return body;
}

Node* TestModels::AddProp(TestAssets& assets, int id, TestAssets::When when) {
    // The mesh sits on the root itself, without child points or RoleModelInfo.
    Node* prop = assets.Template(id, "prop" + std::to_string(id), when);
    AddMesh(*prop);
    return prop;
}
