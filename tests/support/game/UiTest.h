#pragma once

#include "support/base/TempFolder.h"
#include "support/logic/ConfigTables.h"
#include "support/logic/LogicSession.h"
#include "ui/panels/PanelManager.h"

namespace script {
class State;
}

/// The client with its screens and its local world, on the usual screen or another one (TestScreen.h), and scripts that
/// may use all there is. In those `UI`, `Other` and `panels` stand for the two facades and the panel manager, and
/// `say(...)` notes something for `Said()`.
class UiTest : public testing::Test {
protected:
    UiTest();
    ~UiTest() override;

    /// The printed results of a text, "1|true", or what it failed with.
    std::string Run(const std::string& text);
    /// Texts and what each gives.
    void Expect(std::initializer_list<std::pair<const char*, const char*>> cases);
    /// Since the last look: "clicked(1,a) closed()".
    std::string Said() { return Run("local all = table.concat(said, ' '); said = {}; return all"); }
    /// These game events are said from now on, as "284(2,true)".
    void Hear(std::initializer_list<int> events);
    /// Under that name for the scripts.
    void Give(const char* name, engine::Object* object);

    static void Step(int frames = 1, float seconds = 0.02f);
    // In pixels of the usual screen, from the lower left.
    static void Tap(base::Vec2 point);
    static void Swipe(base::Vec2 from, base::Vec2 to, int steps = 5);
    /// Makes the node a rectangle there, among the panels in the middle.
    engine::Node* Place(engine::Node* node, base::Rect pixels) const;

    TempFolder storage; // the client's private one
    std::unique_ptr<LogicSession> session = std::make_unique<LogicSession>();
    ConfigTables tables;
    std::unique_ptr<script::State> lua;
    base::Ref<PanelManager> panels;
};
