/*
 * Prepares all that a client needs to boot: built-in files, panel templates, a package on the disk
 * and an update server that answers. Package and server both name resource version 1.2 and the
 * mask is 0, and a test changes this setup before it loads the first scene. Afterwards the static
 * helpers reach the running client through the facade and the panel manager, so they work only
 * once the boot has created those. The scripts and the client communicate their progress through a
 * Lua global, the server's reports and the recorded log.
 */
#pragma once

#include "app/boot/AppFacade.h"
#include "app/boot/GameManager.h"
#include "client/Register.h"
#include "engine/assets/Scenes.h"
#include "engine/canvas/Widgets.h"
#include "engine/core/Time.h"
#include "presentation/stages/StageManager.h"
#include "resources/storage/ServerConfig.h"
#include "script/binding/State.h"
#include "script/host/LuaManager.h"
#include "support/game/ClientFolders.h"
#include "support/game/UiTemplates.h"
#include "support/game/UpdateServer.h"
#include "support/game/WorldFiles.h"
#include "ui/panels/PanelManager.h"
#include "update/UpdatePanel.h"

/// A whole client: its package on the disk, an update server, and the way from the engine's first call on. A test
/// changes what it wants to be different, then starts it.
class BootTest : public testing::Test, protected ClientFolders {
protected:
    UpdateServer server;
    // Each listener appends its event's number and a space, so one ordinary frame reads "391 392
    // ". Main does the registering, so nothing is logged before it has run.
    static constexpr const char* MainScript = R"(
        Log = ''
        local function Listen(event) RegisterEvent(event, function() Log = Log .. event .. ' ' end) end
        function Main()
            for _, event in ipairs({391, 392, 416, 417}) do Listen(event) end
        end
    )";

    /// The package has it all, unless it is a small one (1).
    explicit BootTest(const std::string& packType = "2") {
        RegisterClient();
        AddUiTemplates();
        // The names in this tree form the paths by which Question and Confirm find the text and
        // the button, such as /UpdatePanel/Panel/ContentText.
        engine::Node* update = MakePanel("UpdatePanel", {});
        engine::Node* content = engine::Node::Create("Panel", update);
        engine::Node::Create("ContentText", content)->Add<engine::Text>();
        engine::Node::Create("UpdateBtn", engine::Node::Create("Btn", content))->Add<engine::Button>();
        update->Add<UpdatePanel>();
        engine::BuiltIn::Add(
            engine::Bundle::Open(engine::BundleWriter().Add(*update, "UI/Default/Panel/UpdatePanel").Bytes()));
        // The built-in platform differs from the 1001 in the package, so a test can tell which of
        // the two was used.
        BuildIn({{"Config/Platform.txt", "7"},
                 {"Config/PackType.txt", packType},
                 {"Config/GameConfig.txt", "MAIN_URL=" + server.Address()}});

        // The line break at the end must not become part of the platform's number.
        Write("package/Android/Platform.txt", "1001\n");
        Write("package/Android/AppVersion.txt", "1.0");
        Write("package/Android/ResVersion.txt", "1.2");
        server.SetFile("Android/ResVersion.txt", "1.2");
        for (const char* record : {"DataManifest.json", "ResManifest.json"})
            Write("package/Android/Record/" + std::string(record), "{}");
        Write("package/Android/TotalPackList.txt", "");
        SetMask(0);
        Write("package/Android/GameConfig.txt", "MAIN_URL=" + server.Address() + "\r\nGAME_CONFIG_TIPS=reading\r\n");
        for (const auto& [path, content] : WorldFiles().files) Write("package/Android/" + path, content);
        Write("package/Android/ConfigRes/LuaList.dat", "Lua/Lua.vexa3d");
        Write("package/Android/AssetBundles/Lua/Lua.vexa3d", BundleOf({{"Main.lua.bytes", MainScript}}));
    }
    // This body runs before the members are destroyed, so the statics are reset while the server
    // and the log recorder still exist.
    ~BootTest() override { base::Statics::Reset(); }

    // The reply is a row of fields between bars, with the mask as the sixth. It replaces the whole
    // earlier reply, so it has to be set before the client asks.
    void SetMask(int mask) {
        server.SetReply("false|7|" + server.Address() + "|http://s/|http://a/|" + std::to_string(mask) +
                        "|http://b/|2");
    }
    /// Loads the first scene.
    static void Start() {
        const engine::Node* camera = engine::Node::CreateTemplate("Light");
        engine::Bundle::Open(engine::BundleWriter().Scene("First", {camera}).Bytes());
        engine::Scenes::Load("First");
    }
    // False means that the waiting ended without an initialized client; the tip on the loading
    // panel then often tells why.
    static bool Boot() {
        Start();
        return StepUntil([] { return GameManager::initialize; });
    }

    static GameManager& Game() { return base::Deref(AppFacade::Instance().GameMgr()); }
    static LoadingPanel& Loading() { return base::Deref(PanelManager::Current()->Loading()); }
    static UpdatePanel& Panel() { return base::Deref(PanelManager::Current()->UpdateTips()); }
    static bool IsAsked() {
        return StepUntil([] { return PanelManager::Current() && Panel().isRender; });
    }
    static std::string Question() { return Panel().GetText("/UpdatePanel/Panel/ContentText")->GetText(); }
    static void Confirm() { Panel().GetButton("/UpdatePanel/Panel/Btn/UpdateBtn")->onClick.Invoke(); }
    static void Script(const std::string& text) { AppFacade::Instance().LuaMgr()->GetLuaState()->RunText(text); }
    /// What the scripts have heard since the last call.
    static std::string Heard() {
        const script::LuaTable globals = AppFacade::Instance().LuaMgr()->GetLuaState()->Globals();
        const std::string heard = globals.GetString("Log");
        AppFacade::Instance().LuaMgr()->GetLuaState()->RunText("Log = ''");
        return heard;
    }
    // Steps frames while it waits, as a report needs time to reach the server. The text must match
    // a whole report, not a part of one.
    bool HasReport(const std::string& report) {
        return StepUntil([&] {
            const auto reports = server.Reports();
            return std::ranges::find(reports, report) != reports.end();
        });
    }

    base::LogRecorder log;
};
