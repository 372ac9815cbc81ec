/*
 * Checks that stored preferences outlast restarts, older file formats, damaged files, a full disk
 * and a killed process. NewPlayerPrefs keeps its state statically, so Close stands for the end of
 * the game: the next access loads from disk again, and values not flushed before are lost. Many
 * tests write the file at Path() themselves to put the store before a certain state, then read
 * through the usual getters.
 */
#include <gtest/gtest.h>

#include <csignal>

#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include "engine/records/Files.h"
#include "engine/records/Preferences.h"
#include "game/data/preferences/NewPlayerPrefs.h"
#include "game/data/preferences/PreferencesCipher.h"

using namespace game;

namespace {

std::string Path() { return Files::DataFolder() + "/PlayerPrefs.txt"; }

void WriteEnciphered(const std::string& text) {
    // The line break is added after encryption and is not part of the enciphered text, so it has
    // to be cut off before decrypting.
    Files::Write(Path(), PreferencesCipher::Encrypt(text, "HarborMistTile_GlowUp") + "\n");
    Preferences::SetInt("Encrypted", 0);
}

TEST(Preferences, DeciphersTheFilesOfEveryVersion) {
    // A fixed text instead of a call to Encrypt: a cipher change that could no longer read
    // existing files would still pass a round trip, but fails here.
    Files::Write(Path(),
                 "AAECAwQFBgcICQoLDA0ODxAREhMUFRYXGBkaGxwdHh8gISIjJCUmJygpKissLS4vMDEyMzQ1Njc4OTo7PD0+PxvjwFcBS74IMgN57Yv2+dBve7L8oX70TrGe"
                 "c3oXH1sYAyetCxDs3a3YQ2WNuo7wrLyUfL/vH92eyjSgJJpQzEA=\n");
    Preferences::SetInt("Encrypted", 0);
    EXPECT_EQ(NewPlayerPrefs::GetInt("a"), 5);
    EXPECT_EQ(NewPlayerPrefs::GetString("k:1"), "x ; y");

    // The plain file of an older one, also when the game was ended between the marker and the new file.
    NewPlayerPrefs::Close();
    // Entries are key, value and type. An unknown type keeps its key but yields no value, an entry
    // without a type is dropped, and a surplus field after the type is ignored.
    Files::Write(Path(), "on : TRUE : System.Boolean ; odd : 1 : System.Decimal ; short : 1 ; f : 0.5 : System.Single : more\n");
    EXPECT_TRUE(NewPlayerPrefs::GetBool("on"));
    EXPECT_TRUE(NewPlayerPrefs::HasKey("odd"));
    EXPECT_EQ(NewPlayerPrefs::GetString("odd"), std::nullopt);
    EXPECT_FALSE(NewPlayerPrefs::HasKey("short"));
    EXPECT_FLOAT_EQ(NewPlayerPrefs::GetFloat("f"), 0.5f);
}

TEST(Preferences, KeepsEveryValueThroughARestart) {
    // Holds the separators, backslashes, quotes, a non-ASCII letter and a line break, and serves
    // as key and value alike, so both must be escaped.
    const std::string awkward = "a : b ; c\\: d\\; \"json\" ü\n:;";
    NewPlayerPrefs::SetString(awkward, awkward);
    NewPlayerPrefs::SetFloat("float", 0.1f);
    NewPlayerPrefs::SetInt("int", -7);
    NewPlayerPrefs::SetBool("bool", true);
    // Asking with a default also stores it, which is why "new" has a value after the restart
    // below.
    EXPECT_EQ(NewPlayerPrefs::GetString("new", "default"), "default");
    NewPlayerPrefs::DeleteKey("int");
    EXPECT_TRUE(NewPlayerPrefs::Flush());
    NewPlayerPrefs::SetInt("never flushed", 1);

    NewPlayerPrefs::Close();
    EXPECT_EQ(NewPlayerPrefs::GetString(awkward), awkward);
    EXPECT_EQ(NewPlayerPrefs::GetFloat("float"), 0.1f);
    EXPECT_EQ(NewPlayerPrefs::GetString("bool"), "True");
    EXPECT_EQ(NewPlayerPrefs::GetString("new"), "default");
    EXPECT_FALSE(NewPlayerPrefs::HasKey("int"));
    EXPECT_FALSE(NewPlayerPrefs::HasKey("never flushed"));
    EXPECT_EQ(NewPlayerPrefs::GetInt("bool", 1), 1) << "one of another type counts as absent";
}

TEST(Preferences, TakesOverWhatOlderVersionsKept) {
    Preferences::SetText("data", "{}");
    Preferences::SetInt("isSoundOn", 1);
    EXPECT_EQ(NewPlayerPrefs::GetString("data"), "{}");
    EXPECT_FALSE(Preferences::Has("data"));
    NewPlayerPrefs::Close();
    EXPECT_EQ(NewPlayerPrefs::GetInt("isSoundOn"), 1);
}

// A flipped bit anywhere, or a file that was cut off.
TEST(Preferences, GoesBackToTheSaveBeforeADamagedOne) {
    // Both generations are 500 characters long, so the length check below accepts whichever one is
    // recovered.
    NewPlayerPrefs::SetString("data", std::string(500, 'x'), true);
    NewPlayerPrefs::SetString("data", std::string(500, 'y'), true);
    NewPlayerPrefs::Close();
    const std::string good = Files::Read(Path());
    for (const std::size_t at : {std::size_t(0), std::size_t(3), std::size_t(100), good.size() / 2, good.size() - 20}) {
        std::string damaged = good;
        // The replacement always differs from the character it replaces, even where that is
        // already an 'A'.
        damaged[at] = damaged[at] == 'A' ? 'B' : 'A';
        for (const std::string& bytes : {damaged, good.substr(0, at)}) {
            Files::Write(Path(), bytes);
            // The earlier save must outlast every recovery, since ten damaged files are tried in a
            // row.
            EXPECT_EQ(NewPlayerPrefs::GetString("data").value_or("").size(), 500u) << at;
            NewPlayerPrefs::Close();
            EXPECT_TRUE(Files::Exists(Path() + ".unread1"));
        }
    }
}

TEST(Preferences, KeepsWhatCanBeReadWhenThereIsNothingElse) {
    // Reading stops at the first entry that does not fit its type: "b" is no number, so "a" is
    // kept and the well-formed "c" is lost.
    WriteEnciphered("a : 1 : System.Int32 ; b : x : System.Int32 ; c : 3 : System.Int32");
    EXPECT_EQ(NewPlayerPrefs::GetInt("a"), 1);
    EXPECT_FALSE(NewPlayerPrefs::HasKey("c"));
    EXPECT_TRUE(Files::Exists(Path() + ".unread1"));
}

TEST(Preferences, AreReadWithoutTheMarker) {
    WriteEnciphered("a : 1 : System.Int32");
    Preferences::Clear();
    EXPECT_EQ(NewPlayerPrefs::GetInt("a"), 1);
    EXPECT_FALSE(Files::Exists(Path() + ".unread1"));
}

TEST(Preferences, SurviveABrokenCharacter) {
    NewPlayerPrefs::SetString("name", "A\xff", /*forceUpdate=*/true);
    NewPlayerPrefs::Close();
    EXPECT_EQ(NewPlayerPrefs::GetString("name"), "A\uFFFD");

    NewPlayerPrefs::Close();
    WriteEnciphered("name : \xff : System.String ; a : 1 : System.Int32");  // as an earlier version wrote it
    // Unlike a number that cannot be parsed, a broken character does not stop the reading, so the
    // entry after it is still found.
    EXPECT_EQ(NewPlayerPrefs::GetInt("a"), 1);
}

TEST(Preferences, NeverBringBackWhatWasDeleted) {
    NewPlayerPrefs::SetString("data", "{}", /*forceUpdate=*/true);
    // Must clear the earlier save too, or the damaged file below would bring "data" back from it.
    NewPlayerPrefs::DeleteAll();
    NewPlayerPrefs::Close();
    Files::Write(Path(), "damaged");
    EXPECT_FALSE(NewPlayerPrefs::HasKey("data"));
}

TEST(Preferences, SurviveAFullDisk) {
    NewPlayerPrefs::SetInt("coins", 1);
    ASSERT_TRUE(NewPlayerPrefs::Flush());
    // Writing past the file size limit raises this signal, which ends the process by default.
    // Ignored, it lets the write fail with an error instead.
    std::signal(SIGXFSZ, SIG_IGN);
    rlimit before{};
    getrlimit(RLIMIT_FSIZE, &before);
    // Only the soft limit is lowered; with the hard limit unchanged, the process may raise it
    // again afterwards.
    const rlimit full{100, before.rlim_max};
    setrlimit(RLIMIT_FSIZE, &full);
    NewPlayerPrefs::SetInt("coins", 2);
    EXPECT_FALSE(NewPlayerPrefs::Flush());
    const std::string left = Files::Read(Path());
    setrlimit(RLIMIT_FSIZE, &before);
    EXPECT_NE(PreferencesCipher::Decrypt(left.substr(0, left.size() - 1), "HarborMistTile_GlowUp").find("coins : 1"), std::string::npos);

    // The failed flush must leave the change pending, so this one writes the 2 without another
    // SetInt.
    EXPECT_TRUE(NewPlayerPrefs::Flush());  // as soon as there is room again
    NewPlayerPrefs::Close();
    EXPECT_EQ(NewPlayerPrefs::GetInt("coins"), 2);
}

// A process counts up and tells each number once it is written; it is killed at a different moment each time.
TEST(Preferences, SurviveBeingKilledAtAnyMoment) {
    int told = 0;
    for (int round = 0; round < 40; ++round) {
        int ends[2];
        ASSERT_EQ(pipe(ends), 0);
        Files::DataFolder();
        const pid_t child = fork();
        if (child == 0) {
            NewPlayerPrefs::writesBeside = round % 2 == 1;
            for (int number = told + 1;; ++number) {
                // A long value makes each write take longer, so that the kill is more likely to
                // land in the middle of one.
                NewPlayerPrefs::SetString("filler", std::string(20000, 'f'));
                NewPlayerPrefs::SetInt("number", number);
                // A number is told only after it was flushed and finished. The child leaves
                // through _exit, so it never runs the test framework's remaining code.
                if (!NewPlayerPrefs::Flush() || !NewPlayerPrefs::Finish() || write(ends[1], &number, sizeof number) < 0) _exit(1);
            }
        }
        // While the parent held this end open, its reads would never see the end of the pipe after
        // the child's death.
        close(ends[1]);
        int number = 0;
        // At least two numbers are awaited, so that the kill never comes before the first save;
        // the delay then grows from 0 to 39 * 130 = 5070 microseconds.
        while (number < told + 2 && read(ends[0], &number, sizeof number) > 0) {
        }
        usleep(static_cast<useconds_t>(round * 130));
        kill(child, SIGKILL);
        // Collects what the child told before it died, so number ends as the last one promised to
        // be on disk.
        while (read(ends[0], &number, sizeof number) > 0) {
        }
        close(ends[0]);
        waitpid(child, nullptr, 0);

        NewPlayerPrefs::Close();
        told = NewPlayerPrefs::GetInt("number");
        // The file may be ahead, when the child died between saving and telling, but never behind.
        ASSERT_GE(told, number) << "round " << round;
        // The next child is a copy of this process and should load the file itself, not inherit a
        // loaded store.
        NewPlayerPrefs::Close();
    }
}

}  // namespace
