/*
 * Checks how resource files are found and how settings are kept. Downloads come before the
 * package, paths can't leave their folders, and settings survive a restart, a full disk and a file
 * that can't be read.
 */
#include <gtest/gtest.h>

#include <filesystem>

#include "engine/file/Files.h"
#include "engine/file/Storage.h"
#include "tests/support/FullDisk.h"
#include "tests/support/TempFolder.h"

namespace fs = std::filesystem;

namespace engine {
namespace {

class FilesTest : public testing::Test {
protected:
    FilesTest() { fs::create_directories(mRoot / "package/res/ui"); }

    TempFolder mRoot;
};

TEST_F(FilesTest, PrefersWhatWasDownloaded) {
    const Files files(mRoot / "package", mRoot / "own");
    ASSERT_TRUE(writeWhole(mRoot / "package/res/ui/A.json", "old"));
    ASSERT_TRUE(writeWhole(mRoot / "package/res/ui/B.json", "only"));
    fs::create_directories(files.createDownloadDir() / "res/ui");
    // The length is given because the zero byte would otherwise end the text; it must come back in
    // full.
    ASSERT_TRUE(writeWhole(files.createDownloadDir() / "res/ui/A.json", std::string("n\0w", 3)));

    EXPECT_EQ(files.read("res/ui/A.json"), std::string("n\0w", 3));
    EXPECT_EQ(files.read("res/ui/B.json"), "only");
    EXPECT_EQ(files.read("res/ui"), "");
    EXPECT_FALSE(files.exists("res/ui/C.json"));
}

TEST_F(FilesTest, StaysInItsFolders) {
    const Files files(mRoot / "package/res", mRoot / "own");
    ASSERT_TRUE(writeWhole(mRoot / "package/secret", "x"));
    // Climbing out directly, climbing out by way of a folder, an absolute path, backslashes and no
    // name. Two dots inside a name, as below, are allowed.
    for (const std::string& path :
         {std::string("../secret"), std::string("ui/../../secret"),
          (mRoot / "package/secret").string(), std::string("..\\secret"), std::string()}) {
        EXPECT_EQ(files.read(path), "") << path;
    }
    EXPECT_TRUE(Files::isSafe("res/a..b/c"));
}

TEST_F(FilesTest, SettingsOutliveTheProgram) {
    const fs::path file = mRoot / "own/settings.json";
    {
        // Leaving the block ends the first storage, and the second then has to find everything in
        // the file.
        Storage storage(file);
        EXPECT_EQ(storage.whole("step", 1), 1);
        storage.set("step", 0);
        storage.set("name", "阿\"七");
        // This is 2^53 + 1, which a double can't hold, so whole numbers must not pass through one.
        storage.set("player", 9007199254740993);
    }
    Storage storage(file);
    EXPECT_EQ(storage.whole("step", 1), 0);
    EXPECT_EQ(storage.text("name"), "阿\"七");
    EXPECT_EQ(storage.whole("player"), 9007199254740993);
    {
        // The new name alone fills the 50 bytes, so writing fails, and the earlier file must
        // remain.
        const FullDisk disk(50);
        storage.set("name", std::string(50, 'a'));
        storage.flush();
    }
    EXPECT_EQ(Storage(file).text("name"), "阿\"七") << "the old ones stay whole";

    mRoot.write("own/settings.json", "{\"step\":");
    EXPECT_EQ(Storage(file).whole("step", 3), 3);
    fs::remove(file);
    // A link to itself can't be resolved, so even asking about the file fails; the given default
    // must still come back.
    fs::create_symlink(file, file);
    EXPECT_EQ(Storage(file).whole("step", 3), 3) << "it can't even be looked at";
}

}  // namespace
}  // namespace engine
