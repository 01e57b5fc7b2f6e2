#pragma once

#include <jni.h>

#include <optional>
#include <string>

#include "engine/platform/NativeBridge.h"

namespace engine {

/// Calls static methods through a Java machine, from whatever thread asks. Takes and gives whole
/// numbers, real numbers, flags and texts. A method that throws counts as not called.
class JavaBridge : public NativeBridge {
public:
    explicit JavaBridge(JavaVM& machine) : mMachine(machine) {}

    bool isPresent() const override { return true; }
    Answer callStatic(const std::string& classPath, const std::string& method,
                      const std::vector<Value>& arguments, const std::string& signature) override;

private:
    JavaVM& mMachine;
};

/// What Java has handed over, in UTF-8; nothing when it is no text: null, or half of a character.
std::optional<std::string> textFromJava(JNIEnv& java, jstring text);

}  // namespace engine
