/*
 * Lays out lines of chat whose markup holds pictures and links, and checks the mesh of the
 * pictures, the text that is left and the clicks. InlineText parses the line, and the
 * SpriteGraphic of the window it hangs in draws its pictures, with an InlineManager on that
 * window. Meshes follow in a frame, so a test shows a line, steps, and only then reads corners or
 * widths.
 */
#include "ui/text/InlineText.h"

#include "engine/assets/Assets.h"
#include "engine/canvas/Canvas.h"
#include "support/game/UiTest.h"

#include <random>

using namespace engine;

namespace {

/// A line of chat, 20 high, and an atlas 1 whose "smile" is 30 wide and has two frames.
class InlineTextTest : public UiTest {
protected:
    InlineTextTest() {
        Node* chat = Place(Node::Create("Chat"), {0, 0, 1280, 720});
        // The window stays off until the picture graphic, the line and the manager are all in it,
        // so they become active together.
        chat->SetActive(false);
        auto* atlas = NewAsset<SpriteAtlas>();
        atlas->id = 1;
        // Both frames have the same size and differ only in u, which is how a test tells from a
        // corner which frame is shown.
        const auto frame = [](float u) { return SpriteAtlas::Frame{{0, 0, 30, 20}, {{u, 1}, {u, 1}, {u, 0}, {u, 0}}}; };
        atlas->groups.push_back({"smile", {frame(0.25f), frame(0.5f)}, 1, 1, {}});
        pictures = Place(Node::Create("Pictures"), {100, 100, 600, 200})->Add<SpriteGraphic>();
        pictures->atlas = atlas;
        pictures->raycastTarget = false;
        text = Place(Node::Create("Line"), {100, 100, 600, 200})->Add<InlineText>();
        TextStyle style = text->Style();
        style.fontSize = 20;
        text->SetStyle(style);
        pictures->GetNode()->SetParent(chat);
        text->GetNode()->SetParent(chat);
        chat->Add<InlineManager>();
        chat->SetActive(true);
        Step();
    }
    void Show(const std::string& line) const {
        text->SetText(line);
        Step();
    }
    const std::vector<UiVertex>& Pictures() const { return pictures->GetRenderer().GetMesh().vertices; }
    /// Where the same words end without anything behind them.
    float WidthOf(const std::string& words) const {
        // Measuring replaces the line that is shown, so a test takes its widths before it shows
        // the line it wants to check.
        Show(words);
        return text->PreferredWidth();
    }

    base::Ref<InlineText> text;
    base::Ref<SpriteGraphic> pictures;
};

TEST_F(InlineTextTest, PicturesStandBehindTheCharactersBeforeThem) {
    // These beginnings are hard to count in: characters of several bytes, tags that take no room,
    // and brackets that look like a picture but name another atlas, an unknown picture or never
    // close. None of them may draw anything or shift the picture behind them.
    for (const std::string before :
         {"", "hi ", "你好，世界", "<color=red>红</color>", "[2,smile][1,frown][x", "<b>😀"}) {
        const float width = WidthOf(before);
        EXPECT_TRUE(Pictures().empty()) << before;
        Show(before + "[1,smile]后");
        ASSERT_EQ(Pictures().size(), 4u) << before;
        EXPECT_NEAR(Pictures()[0].position.x, width, 1) << before;
        EXPECT_NEAR(Pictures()[1].position.x, width + 30, 1) << before;
    }
    const float first = Pictures()[0].uv.x;
    for (int i = 0; i < 30 && Pictures()[0].uv.x == first; i++) Step();
    // The two frames have u 0.25 and 0.5, which add up to 0.75, so the difference is the other
    // frame.
    EXPECT_EQ(Pictures()[0].uv.x, 0.75f - first) << "it moves";
    text->GetNode()->SetActive(false);
    EXPECT_TRUE(Pictures().empty());
}

TEST_F(InlineTextTest, ALineOfAnotherWindowHasItsPicturesThere) {
    const std::string line = "[1,smile][-1,剑,4,77]";
    Show(line);
    ASSERT_EQ(Pictures().size(), 4u);
    Node* first = text->GetNode()->Parent();
    Node* second = Place(Node::Create("Second"), {0, 0, 1280, 720});
    auto* others = Place(Node::Create("Pictures"), {100, 100, 600, 200})->Add<SpriteGraphic>();
    others->atlas = pictures->atlas;
    others->GetNode()->SetParent(second);
    second->Add<InlineManager>();
    // Moves the line first and gives it its words afterwards; the loop further down does it the
    // other way round.
    const auto use = [&](Node* window, const std::string& words) {
        text->GetNode()->SetParent(window);
        Show(words);
        return text->OutputText();
    };
    const auto expectIn = [&](const Node* window) {
        EXPECT_EQ(Pictures().size(), window == first ? 4u : 0u);
        EXPECT_EQ(others->GetRenderer().GetMesh().vertices.size(), window == first ? 0u : 4u);
    };
    for (Node* window : {second, first, second}) {
        use(window, line);
        expectIn(window);
    }
    // The text may get its words before it comes into the window, by itself or in an item.
    Node* item = Place(Node::Create("Item"), {100, 100, 600, 200});
    for (Node* moved : {text->GetNode(), item}) {
        if (moved == item) text->GetNode()->SetParent(item);
        for (Node* window : {first, second}) {
            // The exclamation mark makes the words differ at each move, so SetText gets a new text
            // every time.
            text->SetText(window == first ? line + "!" : line);
            moved->SetParent(window);
            Step();
            expectIn(window);
        }
    }

    Node* shelf = Place(Node::Create("Shelf"), {0, 0, 1280, 720});
    EXPECT_TRUE(use(shelf, line + "!").ends_with("[剑]!")) << "without any window";
    // The line hangs on the shelf by now and is not destroyed with the window. Its last window is
    // gone, though, so new words keep their markup as typed until it comes into another one.
    DestroyNow(second);
    Show(line);
    EXPECT_EQ(text->OutputText(), line) << "its window has gone";
    text->GetNode()->SetParent(first);
    // No new words are given here: coming into the window is enough to have the line parsed again.
    Step();
    EXPECT_TRUE(text->OutputText().ends_with("/>[剑]"));
    EXPECT_EQ(Pictures().size(), 4u);
}

TEST_F(InlineTextTest, LinksTakeTheClicksOnTheirOwnCharacters) {
    // The two widths enclose the link: it begins behind the picture and ends where its name in
    // brackets ends.
    const float start = WidthOf("你好[1,smile]"), end = WidthOf("你好[1,smile][宝剑]");
    Give("line", text.Get());
    Run("UI.AddClick(line, function(name, type, id) say('link', name, type, id); line.text = 'gone' end)"
        "UI.AddOtherClick(line, function() say('beside') end)");
    // The id is 2^64 - 2, which a floating point number can't hold exactly, so it has to reach the
    // script digit by digit.
    Show("你好[1,smile][-1,宝剑,4,18446744073709551614]!");
    EXPECT_EQ(text->OutputText().substr(text->OutputText().find('[')), "[宝剑]!");
    // The taps beside the link come first, because the handler of the link replaces the text and
    // nothing would be left to hit.
    for (const float x : {start - 5, end + 5, start + 5}) Tap({100 + x, 290});
    EXPECT_EQ(Said(), "beside() beside() link(宝剑,4,18446744073709551614)");
}

TEST_F(InlineTextTest, BrokenMarkUpLeavesEverythingInsideTheText) {
    // The pieces include the first two bytes of a character that needs three, tags that are never
    // closed and a number too large for 64 bits.
    constexpr const char* Pieces[]{"[",        "]",         "-1",          "1",   ",",
                                   "smile",    "[1,smile]", "[-1,剑,1,2]", "<",   ">",
                                   "<color=",  "</color>",  "<quad",       "<b>", "你",
                                   "\xE4\xBD", "😀",         "\n",          " ",   "99999999999999999999"};
    // A fixed seed gives the same lines in each run, so a failure can be repeated.
    std::mt19937 random(5);
    for (int round = 0; round < 500; round++) {
        std::string line;
        for (auto count = random() % 14; count > 0; count--) line += Pieces[random() % std::size(Pieces)];
        Show(line);
        for (const UiVertex& corner : Pictures())
            ASSERT_TRUE(std::abs(corner.position.x) < 700 && std::abs(corner.position.y) < 700) << line;
        // A link covers the characters from its start up to but not including its end, and an
        // empty one must not be kept.
        for (const HrefInfo& link : text->Links()) ASSERT_LT(link.startIndex, link.endIndex) << line;
    }
}

TEST_F(InlineTextTest, PlainLinksTellTheirName) {
    auto* notice = Place(Node::Create("Notice"), {800, 100, 400, 30})->Add<Com::Core::UI::UText>();
    notice->SetText("<a href=rules>规则说明</a> and <a href=>no</a> <a href=open>link");
    Give("notice", notice);
    Run("notice.onHrefClick:AddListener(function(name) say(name) end)");
    Step();
    Tap({810, 123});
    Tap({1150, 123});
    EXPECT_EQ(Said(), "rules()");
    // An empty href makes no link, and neither does a tag that is never closed, so only the first
    // of the three counts.
    EXPECT_EQ(notice->Links().size(), 1u);
}

} // namespace
