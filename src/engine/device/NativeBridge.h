#pragma once

#include "base/Variant.h"

#include <functional>
#include <map>
#include <mutex>
#include <string>
#include <vector>

namespace engine {

/// A class of the device's native side, or one of its objects. Calls go by name and throw what the native side throws.
class NativeObject {
public:
    explicit NativeObject(std::string className) : className_(std::move(className)) {}

    const std::string& ClassName() const { return className_; }
    /// An object that the class keeps in a static field; its class is named "Class.field".
    NativeObject StaticObject(const std::string& field) const;
    /// A new object of this class.
    NativeObject New(const base::VariantList& arguments = {}) const;

    template<class R = void, class... A>
    R Call(const std::string& method, const A&... arguments) const {
        return CallList<R>(method, {base::ToVariant(arguments)...});
    }
    template<class R = void>
    R CallList(const std::string& method, base::VariantList arguments) const {
        const base::Variant result = Invoke(method, std::move(arguments));
        if constexpr (!std::is_void_v<R>) return result.IsNone() ? R() : base::FromVariant<R>(result);
    }

private:
    base::Variant Invoke(const std::string& method, base::VariantList arguments) const;
    std::string className_;
};

/// The native side as this machine has it: classes made up by whoever needs their answers. A call that nobody answers
/// succeeds with an empty result. The latest calls are kept for tests.
class NativeBridge {
public:
    using Answer = std::function<base::Variant(const base::VariantList& arguments)>;
    struct Call {
        std::string className, method;
        base::VariantList arguments;
        friend bool operator==(const Call&, const Call&) = default;
    };

    static NativeBridge& Get();
    /// Answers a method; "new" for making an object, the field's name for a static object. What it throws reaches the
    /// caller.
    void SetAnswer(const std::string& className, const std::string& method, Answer answer);
    std::vector<Call>& Calls() { return calls_; }

    /// Calls a registered operation of the components of the node with that name, with one text, at the start of the
    /// next frame. The only thing here for any thread.
    void SendMessage(std::string node, std::string operation, std::string text);

    NativeBridge();

private:
    friend class NativeObject;
    struct Message {
        std::string node, operation, text;
    };
    void Deliver();

    std::map<std::pair<std::string, std::string>, Answer> answers_;
    std::vector<Call> calls_;
    std::mutex mutex_;
    std::vector<Message> messages_;
};

} // namespace engine
