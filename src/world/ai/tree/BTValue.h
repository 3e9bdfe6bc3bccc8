#pragma once

#include "base/Math.h"
#include "logic/config/ConfigFwd.h"

#include <string>
#include <vector>

/// Behaviour trees.
namespace OBT {

enum class NODE_STATE { INVALID, SUCCESS, FAILURE, RUNING };
enum class BTVALUE_TYPE { INT, FLOAT, BOOL, VECTOR3 };
enum class COMPARE_TYPE { EQUAL, NOT_EQUAL, LESS, LESS_EQUAL, GREATER, GREATER_EQUAL };

/// What a tree works on: its values, conditions and actions, by number.
class IBTObject {
public:
    virtual ~IBTObject() = default;
    virtual float GetFloat(int key) = 0;
    virtual int GetInt(int key) = 0;
    virtual bool GetBool(int key) = 0;
    virtual base::Vec3 GetVector3(int key) = 0;
    virtual void SetFloat(int key, float value) = 0;
    virtual void SetInt(int key, int value) = 0;
    virtual void SetBool(int key, bool value) = 0;
    virtual void SetVector3(int key, base::Vec3 value) = 0;
    virtual bool Condition(int type) = 0;
    virtual NODE_STATE DoAction(int type) = 0;
    virtual void AbortAction(int type) = 0;
};

struct OBTTools {
    static int ConvertStringID(std::string_view name);
};

/// A value of one of the four types. Setting it sets its type.
class TypedValue {
public:
    BTVALUE_TYPE ValueType() const { return valueType; }
    void SetInt(int value) { i = value, valueType = BTVALUE_TYPE::INT; }
    void SetFloat(float value) { f = value, valueType = BTVALUE_TYPE::FLOAT; }
    void SetBool(bool value) { b = value, valueType = BTVALUE_TYPE::BOOL; }
    void SetVector3(base::Vec3 value) { vector3Value = value, valueType = BTVALUE_TYPE::VECTOR3; }

protected:
    BTVALUE_TYPE valueType = BTVALUE_TYPE::INT;
    base::Vec3 vector3Value;
    float f = 0;
    int i = 0;
    bool b = false;
};

/// An operand: a constant, or a value of the target.
class BTValue : public TypedValue {
public:
    /// From now on it is the target's value of that type and key.
    void SetKey(BTVALUE_TYPE type, int key) { valueType = type, i = key, useBTObjectValue = true; }
    bool UseBTObjectValue() const { return useBTObjectValue; }
    int ValueKey() const { return i; }

    int GetInt(IBTObject& target) const { return useBTObjectValue ? target.GetInt(i) : i; }
    float GetFloat(IBTObject& target) const { return useBTObjectValue ? target.GetFloat(i) : f; }
    bool GetBool(IBTObject& target) const { return useBTObjectValue ? target.GetBool(i) : b; }
    base::Vec3 GetVector3(IBTObject& target) const { return useBTObjectValue ? target.GetVector3(i) : vector3Value; }
    /// The key, or the constant.
    std::vector<float> ToFloatArray() const;

    /// False for operands of different types, and for an order of what has none.
    static bool Compare(IBTObject& target, COMPARE_TYPE type, const BTValue& left, const BTValue& right);

private:
    bool useBTObjectValue = false;
};

/// A value with a name.
class BTProperty : public TypedValue {
public:
    const std::string& Name() const { return name; }
    int ID() const { return id; }
    void SetName(std::string value);

    int GetInt() const { return i; }
    float GetFloat() const { return f; }
    bool GetBool() const { return b; }
    base::Vec3 GetVector3() const { return vector3Value; }

    static bool Compare(const BTProperty& left, const BTProperty& right, COMPARE_TYPE type);

private:
    std::string name;
    int id = 0;
};

/// The names that a kind of target offers to whoever edits its trees.
class BTObjectEditorInfo {
public:
    struct Names {
        std::vector<int> keys;
        std::vector<std::string> names; // one for each key
    };

    void Load(const ClientLogic::RowPtr& row);

    // A type that isn't one of the four has no names.
    const std::vector<int>& GetValueKeys(BTVALUE_TYPE type) const { return Of(type).keys; }
    const std::vector<std::string>& GetValueNameEnums(BTVALUE_TYPE type) const { return Of(type).names; }
    /// Empty for an unknown key.
    std::string GetValueName(int key, BTVALUE_TYPE type) const;
    /// 0 outside the list.
    int GetValueKeyByIndex(int index, BTVALUE_TYPE type) const;
    /// -1 for an unknown key, and for those below 1.
    int GetIndexByKey(int key, BTVALUE_TYPE type) const;

    Names conditions, actions;

private:
    const Names& Of(BTVALUE_TYPE type) const;
    int Find(int key, BTVALUE_TYPE type) const;

    Names values_[4];
};

} // namespace OBT
