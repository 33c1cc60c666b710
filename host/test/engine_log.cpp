// Lets Java tests read what the engine writes to standard output.
#include <jni.h>
#include <unistd.h>

#include <cstdio>
#include <string>

#include "base/logger.h"

namespace {

// Used from `begin` to `end`.
std::FILE* g_captured = nullptr;  // gets what the engine writes
int g_standardOutput = -1;        // a descriptor of the real standard output

}  // namespace

extern "C" JNIEXPORT void JNICALL Java_kivo_qor_testkit_EngineLog_begin(JNIEnv*, jclass) {
    std::fflush(stdout);
    g_captured = std::tmpfile();
    g_standardOutput = dup(STDOUT_FILENO);
    dup2(fileno(g_captured), STDOUT_FILENO);
}

extern "C" JNIEXPORT jstring JNICALL Java_kivo_qor_testkit_EngineLog_end(JNIEnv* env, jclass) {
    std::fflush(stdout);
    dup2(g_standardOutput, STDOUT_FILENO);
    close(g_standardOutput);
    std::rewind(g_captured);
    std::string text;
    for (int c = std::fgetc(g_captured); c != EOF; c = std::fgetc(g_captured)) {
        text.push_back(static_cast<char>(c));
    }
    std::fclose(g_captured);
    return env->NewStringUTF(text.c_str());
}

extern "C" JNIEXPORT void JNICALL Java_kivo_qor_testkit_EngineLog_setQuiet(JNIEnv*, jclass,
                                                                           jboolean quiet) {
    using KIVO::QOR::Logger;
    KIVO::QOR::SetGlobalLogLevel(quiet ? Logger::WARN : Logger::INFO);
}
