// What com.dvk.pellmark.util.NativeCallbacks declares in Java. Part of the game only where the
// compiler knows Java: on phones and in the test of this file.
#if __has_include(<jni.h>)

#include <jni.h>

#include "engine/base/Log.h"
#include "engine/platform/JavaBridge.h"
#include "src/net/NativeCallbacks.h"
#include "src/net/NativeEntry.h"

using namespace game;

extern "C" {

JNIEXPORT void JNICALL Java_com_dvk_pellmark_util_NativeCallbacks_closeToGame(JNIEnv*, jclass) {
    NativeEntry::tell(NativeCallbacks::closeToGame);
}

JNIEXPORT void JNICALL
Java_com_dvk_pellmark_util_NativeCallbacks_platformLoginBack(JNIEnv* java, jclass, jstring result) {
    const auto text = engine::textFromJava(*java, result);
    if (!text) return engine::log::complain("the operator's login has given no text");
    NativeEntry::tell([text = *text] { NativeCallbacks::platformLoginBack(text); });
}

JNIEXPORT void JNICALL Java_com_dvk_pellmark_util_NativeCallbacks_logout(JNIEnv*, jclass) {
    NativeEntry::tell(NativeCallbacks::logout);
}

}  // extern "C"

#endif
