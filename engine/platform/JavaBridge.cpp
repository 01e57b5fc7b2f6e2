// Part of the engine only where the compiler knows Java: on phones and in the test of this file.
#if __has_include(<jni.h>)

#include "engine/platform/JavaBridge.h"

#include "engine/base/Errors.h"
#include "engine/base/Log.h"
#include "engine/text/Utf8.h"

namespace engine {

namespace {

constexpr const char* TextType = "Ljava/lang/String;";

/// Java's own UTF-8 differs from everybody else's, so texts go by their UTF-16 units.
jstring toJava(JNIEnv& java, const std::string& text) {
    std::u16string units;
    for (const char32_t character : decodeUtf8(text)) {
        if (character < 0x10000) {
            units += static_cast<char16_t>(character);
        } else {
            // Characters from 0x10000 up become two units. 0xd7c0 is 0xd800 less 0x40, which takes
            // the 0x10000 off: for U+1F600, 0x1f600 >> 10 is 0x7d and gives 0xd83d, and the low
            // ten bits, 0x200, give 0xde00.
            units += static_cast<char16_t>(0xd7c0 + (character >> 10));
            units += static_cast<char16_t>(0xdc00 + (character & 0x3ff));
        }
    }
    return java.NewString(reinterpret_cast<const jchar*>(units.data()),
                          static_cast<jsize>(units.size()));
}

/// The type of each parameter in "(ILjava/lang/String;)V".
std::vector<std::string> parameterTypes(const std::string& signature) {
    std::vector<std::string> types;
    for (std::size_t at = 1; at < signature.size() && signature[at] != ')';) {
        // A class runs up to and with its semicolon, any other type is one letter. When there is
        // no semicolon, find gives npos, and adding 1 wraps it to 0, which the check below looks
        // for.
        const std::size_t end = signature[at] == 'L' ? signature.find(';', at) + 1 : at + 1;
        check(end != 0, "a class has no end in " + signature);
        types.push_back(signature.substr(at, end - at));
        at = end;
    }
    return types;
}

std::vector<jvalue> convert(JNIEnv& java, const std::vector<Value>& arguments,
                            const std::string& signature) {
    // The signature decides how each value is packed, since Java reads a jvalue by the declared
    // type and not by what was put in.
    const auto types = parameterTypes(signature);
    check(types.size() == arguments.size(), "the arguments do not fit " + signature);
    std::vector<jvalue> converted(arguments.size());
    for (std::size_t i = 0; i < arguments.size(); ++i) {
        const Value& argument = arguments[i];
        jvalue& value = converted[i];
        if (types[i] == "I") {
            value.i = static_cast<jint>(argument.whole());
        } else if (types[i] == "J") {
            value.j = argument.whole();
        } else if (types[i] == "Z") {
            value.z = argument.flag() ? JNI_TRUE : JNI_FALSE;
        } else if (types[i] == "F") {
            value.f = static_cast<jfloat>(argument.number());
        } else if (types[i] == "D") {
            value.d = argument.number();
        } else {
            check(types[i] == TextType, "no argument can be a " + types[i]);
            // The string is a local reference, which lives until the frame of Visit is popped; the
            // call has to happen before that.
            value.l = toJava(java, argument.text());
        }
    }
    return converted;
}

// JNI has one function for each kind of result, so the type behind the bracket picks it. An
// exception that the method throws stays pending for callStatic to find.
Value call(JNIEnv& java, jclass type, jmethodID method, const jvalue* arguments,
           const std::string& resultType) {
    if (resultType == "I") return java.CallStaticIntMethodA(type, method, arguments);
    if (resultType == "J") return java.CallStaticLongMethodA(type, method, arguments);
    if (resultType == "Z")
        return java.CallStaticBooleanMethodA(type, method, arguments) == JNI_TRUE;
    if (resultType == "F") return java.CallStaticFloatMethodA(type, method, arguments);
    if (resultType == "D") return java.CallStaticDoubleMethodA(type, method, arguments);
    if (resultType == TextType) {
        auto* const text =
            static_cast<jstring>(java.CallStaticObjectMethodA(type, method, arguments));
        // With an exception pending, JNI allows hardly any other call, and textFromJava would make
        // some.
        if (java.ExceptionCheck()) return {};
        const auto read = textFromJava(java, text);
        return read ? Value(*read) : Value();
    }
    check(resultType == "V", "no result can be a " + resultType);
    java.CallStaticVoidMethodA(type, method, arguments);
    return {};
}

/// What a call leaves behind in the machine ends with this, and so does the thread's stay there
/// when it had to be let in.
class Visit {
public:
    explicit Visit(JavaVM& machine) : mMachine(machine) {
        // Phones and desktops disagree on this type.
#ifdef __ANDROID__
        JNIEnv* java = nullptr;
#else
        void* java = nullptr;
#endif
        // Only a thread that the machine does not know yet is attached, and mAttached remembers
        // it, so that a thread that was already inside is not thrown out at the end.
        if (machine.GetEnv(reinterpret_cast<void**>(&java), JNI_VERSION_1_6) == JNI_EDETACHED) {
            mAttached = machine.AttachCurrentThread(&java, nullptr) == JNI_OK;
        }
        mJava = static_cast<JNIEnv*>(java);
        // The frame gathers the local references made during the visit. A thread that stays
        // attached would otherwise pile them up.
        check(mJava != nullptr && mJava->PushLocalFrame(16) == 0,
              "the Java machine lets nobody in");
    }
    ~Visit() {
        // Needs mJava, which is valid only while the thread is attached, so it comes before
        // detaching. Null means that no reference is carried out of the frame.
        mJava->PopLocalFrame(nullptr);
        if (mAttached) mMachine.DetachCurrentThread();
    }
    Visit(const Visit&) = delete;
    Visit& operator=(const Visit&) = delete;

    JNIEnv& java() {
        return *mJava;
    }

private:
    JavaVM& mMachine;
    JNIEnv* mJava = nullptr;
    bool mAttached = false;
};

}  // namespace

std::optional<std::string> textFromJava(JNIEnv& java, jstring text) {
    if (text == nullptr) return {};
    std::u16string units(static_cast<std::size_t>(java.GetStringLength(text)), u'\0');
    java.GetStringRegion(text, 0, static_cast<jsize>(units.size()),
                         reinterpret_cast<jchar*>(units.data()));
    const auto isFirstHalf = [](char32_t unit) { return unit >= 0xd800 && unit < 0xdc00; };
    const auto isSecondHalf = [](char32_t unit) { return unit >= 0xdc00 && unit < 0xe000; };
    std::u32string characters;
    for (std::size_t i = 0; i < units.size(); ++i) {
        const char32_t unit = units[i];
        if (isFirstHalf(unit) && i + 1 < units.size() && isSecondHalf(units[i + 1])) {
            // Undoes toJava: 0xd83d less 0xd7c0 is 0x7d, shifted 0x1f400, and with 0x200 from
            // 0xde00 it is 0x1f600. The ++i uses up the second half.
            characters += ((unit - 0xd7c0) << 10) + (units[++i] - 0xdc00);
        } else if (isFirstHalf(unit) || isSecondHalf(unit)) {
            return {};
        } else {
            characters += unit;
        }
    }
    return encodeUtf8(characters);
}

NativeBridge::Answer JavaBridge::callStatic(const std::string& classPath, const std::string& method,
                                            const std::vector<Value>& arguments,
                                            const std::string& signature) {
    Visit visit(mMachine);
    JNIEnv& java = visit.java();
    const jclass type = java.FindClass(classPath.c_str());
    // A class that was not found leaves an exception pending, so no method may be asked for.
    const jmethodID id =
        type == nullptr ? nullptr : java.GetStaticMethodID(type, method.c_str(), signature.c_str());
    Answer answer;
    if (id != nullptr) {
        const auto converted = convert(java, arguments, signature);
        answer.value =
            call(java, type, id, converted.data(), signature.substr(signature.find(')') + 1));
    }
    // One question covers three failures: no such class, no such method, and a method that threw.
    // Each of them leaves an exception pending.
    answer.called = java.ExceptionCheck() == JNI_FALSE;
    if (!answer.called) {
        // Left pending, it would disturb the next JNI call of a thread that stays attached.
        java.ExceptionClear();
        answer.value = {};
        log::complain("cannot call " + classPath + "." + method + signature);
    }
    return answer;
}

}  // namespace engine

#endif
