/*
 * Reads the steps of stories from text, writes their parameters back and finds steps by id.
 * Parameters lists the columns for each kind of step once, and both ColumnReader and ColumnWriter
 * are handed to it, so reading and writing can't drift apart. The head of a row is read first,
 * since the kind in it decides which fields the parameters fill. Lookups go through an index that
 * Init builds from the list, so they find nothing before it has run.
 */
#include "world/story/StoryInfo.h"

#include "base/Text.h"
#include "common/text/Convert.h"
#include "common/text/Guid.h"
#include "engine/device/Application.h"

#include <charconv>

using Utility::Convert;

namespace {

class ColumnReader {
public:
    explicit ColumnReader(std::span<const std::string> columns) : rest_(columns) {}

    template<class... T>
    void operator()(T&... values) {
        (Take(values), ...);
    }
    // Each remaining column is one message. A comma in it is written as "~", so a "~" of the
    // message's own comes back as a comma too.
    void Messages(std::vector<std::string>& messages) {
        messages.assign(rest_.begin(), rest_.end());
        for (std::string& message : messages) std::ranges::replace(message, '~', ',');
    }

private:
    template<class T>
    void Take(T& value) {
        if (rest_.empty()) return;
        Read(rest_.front(), value);
        rest_ = rest_.subspan(1);
    }
    static void Read(const std::string& text, int& value) { value = Convert::ToInt(text); }
    static void Read(const std::string& text, float& value) { value = Convert::ToFloat(text); }
    static void Read(const std::string& text, bool& value) { value = text == "1" || text == "True"; }
    static void Read(const std::string& text, std::string& value) { value = text; }
    template<base::NamedEnum E>
    static void Read(const std::string& text, E& value) {
        // The text says NULL where the enum has NULL_. A name that Parse doesn't know leaves the
        // value as it was.
        if (const auto number = base::EnumOf<E>().Parse(text == "NULL" ? "NULL_" : text))
            value = static_cast<E>(*number);
    }

    std::span<const std::string> rest_;
};

class ColumnWriter {
public:
    std::string text;

    template<class... T>
    void operator()(const T&... values) {
        (Add(Print(values)), ...);
    }
    void Messages(const std::vector<std::string>& messages) {
        for (std::string message : messages) {
            std::ranges::replace(message, ',', '~');
            Add(message);
        }
    }

private:
    // The separator goes before a column and not after it: 7 and "idle" become "7|idle".
    void Add(const std::string& column) { text += text.empty() ? column : "|" + column; }
    static std::string Print(const std::string& value) { return value; }
    static std::string Print(float value) {
        char digits[32];
        // Without a precision to_chars gives the shortest digits that read back as the same float,
        // whatever the locale: 0.1f becomes "0.1".
        return {digits, std::to_chars(std::begin(digits), std::end(digits), value).ptr};
    }
    // Takes integers, bools and enums alike: true becomes "1", which the reader accepts as true,
    // and CameraType::SHAKE becomes "3".
    static std::string Print(auto whole) { return std::to_string(static_cast<int>(whole)); }
};

} // namespace

StoryInfo::StoryInfo() : guid(Utility::NewGuid()) {}

// The order here is the text format, so moving a column changes the meaning of rows already
// written. A type that selects further columns must be handled before the switch on it, because a
// reader fills it only then. For a ROLE, "CREATE|7|1|2|3|0|90|0" gives int_0 7, vPos (1, 2, 3) and
// vRot (0, 90, 0).
template<class Columns>
void StoryInfo::Parameters(StoryStateType type, Columns& columns) {
    using enum StoryStateType;
    const auto triple = [&](Float3& value) { columns(value._x, value._y, value._z); };
    switch (type) {
    case GLOBAL:
        return columns(int_0, bool_value, jumpStoryID, isJump);
    case CAMERA:
        columns(cameraType);
        switch (cameraType) {
        case CameraType::MOVE:
            return columns(int_0, bool_value);
        case CameraType::SWITCH:
            return triple(vPos), triple(vRot);
        case CameraType::SHAKE:
            return columns(int_1);
        case CameraType::BACK_WHITE:
            return triple(color), columns(float_value, fadeAphla._x, fadeAphla._y);
        case CameraType::BACK_EDGE:
            return columns(bool_value);
        default:
            return;
        }
    case ROLE:
        columns(roleCtrlType, int_0);
        switch (roleCtrlType) {
        case RoleCtrlType::CREATE:
            return triple(vPos), triple(vRot);
        case RoleCtrlType::MOVE:
            return triple(vPos);
        case RoleCtrlType::ANIMATION:
            return columns(string_value, int_2, int_3, bool_value);
        case RoleCtrlType::SKILL:
            return columns(int_2);
        case RoleCtrlType::ROTATION:
            return triple(vRot);
        case RoleCtrlType::BUFF:
            return columns(bool_value, int_2);
        default:
            return;
        }
    case EFFECT:
        columns(effectType, int_0);
        if (effectType == EffectType::CREATE) triple(vPos), triple(vRot), columns(int_2, float_value);
        return;
    case SOUND:
        return columns(soundType, int_0, float_value, bool_value);
    case ANIMATION:
        return columns(int_0, string_value);
    case DIALOGUE:
        return columns(dialogueType, int_0);
    case SCRIPT:
        return columns(int_0);
    case MESSAGE:
    case END:
        return columns.Messages(messages);
    case ACTIVE:
        return columns(int_0, bool_value);
    default:
        return;
    }
}

void StoryInfo::ReadData(std::span<const std::string> data) {
    ColumnReader columns(data);
    std::string parameters;
    columns(id, storyType, storyTime, nextStoryID);
    // Only the number of cells tells whether isEnter is there: with five the fifth holds the
    // parameters, with six it is isEnter and the sixth holds them.
    if (data.size() > 5) columns(isEnter);
    columns(parameters);
    std::vector<std::string> parts;
    if (!parameters.empty()) parts = base::Split(parameters, "|");
    ReadData(storyType, parts);
}

void StoryInfo::ReadData(StoryStateType type, std::span<const std::string> arrayList) {
    ColumnReader columns(arrayList);
    Parameters(type, columns);
}

void StoryInfo::SaveData() {
    ColumnWriter columns;
    Parameters(storyType, columns);
    strData = std::move(columns.text);
}

// Adds up the times of the rows before this one: after rows of 2 and 0.5 seconds it gets 2.5.
// Without a row of its id totalTime stays as it was.
void StoryInfo::SetTotalTime(std::span<const std::shared_ptr<StoryInfo>> rows) {
    float before = 0;
    for (const auto& row : rows) {
        if (!row) continue;
        if (row->id == id) {
            totalTime = before;
            return;
        }
        before += row->storyTime;
    }
}

// Has to run again when rows are added, removed or given another id. Other changes to a row show
// at once, as the index shares the rows with the list.
void StoryConfig::Init() {
    byID_.clear();
    for (const auto& row : StoryIdList)
        if (row) byID_[row->id] = row;
}

std::shared_ptr<const StoryInfo> StoryConfig::GetStoryInfo(int ID) const {
    const auto found = byID_.find(ID);
    return found == byID_.end() ? nullptr : found->second;
}

// An unknown id gives a list with one empty value, not an empty list.
base::VariantList StoryConfig::GetDataObject(int id) const {
    const auto found = byID_.find(id);
    return {found == byID_.end() ? base::Variant() : base::ToVariant(found->second)};
}

std::string StoryConfig::GetPath() { return engine::Application::Get().dataFolder.string() + "/_SRC/Config/Story/"; }
