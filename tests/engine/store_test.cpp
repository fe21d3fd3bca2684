#include <sqlite3.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <filesystem>

#include "engine/platform.h"
#include "engine/save_file.h"
#include "support/testing.h"

namespace {
const std::string& folder() { return platform::persistentFolder(); }

bool noticeSays(const char* words) { return takeStoreNotice().find(words) != std::string::npos; }

// Gold and "Day" were 1 at the last start, and have become 2 since.
void playTwoDays() {
  for (const int day : {1, 2}) {
    openStores(folder());
    plain().setInt("Day", day);
    secure().setInt("Gold", day);
    closeStores();
  }
}
}  // namespace

TEST(Stores, AbsentIsNotZeroAndValuesComeBackBitForBit) {
  openStores(folder());
  for (Store* store : {&plain(), &secure()}) {
    store->setInt("zero", 0);
    store->setFloat("third", -7.f / 3);
    store->setText("'; DROP TABLE plain", std::string("12\0:", 4));
    store->setInt("erased", 1);
    flushStores();
    store->erase("erased");
  }
  openStores(folder());
  for (const Store* store : {&plain(), &secure()}) {
    EXPECT_EQ(store->getInt("zero", 9), 0);
    EXPECT_EQ(store->getInt("erased", 9), 9);
    EXPECT_EQ(store->getFloat("third"), -7.f / 3);
    EXPECT_EQ(store->getInt("third"), -2);
    EXPECT_EQ(store->getText("third", "none"), "none");
    EXPECT_EQ(store->getInt("'; DROP TABLE plain", 9), 9);
    EXPECT_EQ(store->getText("'; DROP TABLE plain").size(), 4u);
  }
}

TEST(Stores, ThePlayerHearsOfASaveThatDependsOnWhereHeStarts) {
  ASSERT_EQ(chdir(folder().c_str()), 0);
  openStores("saves");
  EXPECT_TRUE(noticeSays((folder() + "/saves").c_str()));
}

TEST(Stores, TheProtectedOneCannotBeReadOnTheDisk) {
  openStores(folder());
  secure().setText("SecretKey", "SecretValue");
  closeStores();
  EXPECT_EQ(platform::readFile(folder() + "/save.db")->find("Secret"), std::string::npos);
}

TEST(Stores, BeingKilledInMidWriteLeavesWholeFrames) {
  int before = 0;
  for (int round = 0; round < 8; ++round) {
    int ready[2];
    ASSERT_EQ(pipe(ready), 0);
    const pid_t writer = fork();
    if (writer == 0) {
      openStores(folder());
      for (int frame = before + 1;; ++frame) {
        for (int key = 0; key < 300; ++key) (key % 2 ? plain() : secure()).setInt(join(key), frame);
        flushStores();
        if (frame == before + 1) close(ready[1]);
      }
    }
    close(ready[1]);
    char nothing;
    ASSERT_EQ(read(ready[0], &nothing, 1), 0);
    usleep(round * 3700);
    kill(writer, SIGKILL);
    waitpid(writer, nullptr, 0);

    openStores(folder());
    EXPECT_EQ(takeStoreNotice(), "");
    EXPECT_GT(plain().getInt("1"), before);
    before = plain().getInt("1");
    for (int key = 0; key < 300; ++key) ASSERT_EQ((key % 2 ? plain() : secure()).getInt(join(key)), before);
    closeStores();
  }
}

TEST(Stores, ADamagedFileOrKeyIsSetAsideAndThePlayerIsTold) {
  using Spoil = std::string (*)(std::string);
  const std::pair<const char*, Spoil> cases[] = {
      {"/save.db", [](std::string whole) { return std::string(whole.size(), 'x'); }},
      {"/save.db", [](std::string) { return std::string(); }},
      {"/save.db", [](std::string whole) { return whole.replace(whole.size() - 4096 + 3, 2, 2, 0); }},  // rows lost
      {"/install.key", [](std::string whole) { return std::string(whole.size(), 'x'); }}};
  int number = 0;
  for (const auto& [file, spoil] : cases) {
    openStores(folder());
    secure().setInt("Gold", 885);
    closeStores();
    const std::string rubbish = spoil(platform::readFile(folder() + file).value());
    platform::writeFile(folder() + file, rubbish);

    openStores(folder());
    EXPECT_FALSE(secure().has("Gold"));
    EXPECT_NE(takeStoreNotice(), "");
    EXPECT_EQ(platform::readFile(join(folder(), "/damaged-", ++number, file)), rubbish);
  }
}

TEST(Stores, AFolderThatCannotBeWrittenIsSaidAndTheGameGoesOn) {
  platform::writeFile(folder() + "/file", "");
  openStores(folder() + "/file/saves");
  EXPECT_NE(takeStoreNotice(), "");
  plain().setInt("Gold", 1);
  flushStores();
  EXPECT_EQ(plain().getInt("Gold"), 1);
}

TEST(Stores, NoFlippedBitGoesUnnoticedOrCostsMoreThanOneSitting) {
  playTwoDays();
  const std::string whole = platform::readFile(folder() + "/save.db").value();
  const std::string original = folder() + "/original";
  std::filesystem::copy(folder() + "/last-good", original);
  const std::size_t day = whole.rfind("3:Day");
  int restored = 0;
  for (const std::size_t at :
       std::initializer_list<std::size_t>{16, 18, 19, 31, 47, whole.find("plain"), whole.find("checks"), day - 4, day,
                                          day + 3, day + 5, day + 6, day + 9}) {
    const std::string trial = join(folder(), "/", at);
    std::filesystem::copy(original, trial);
    std::filesystem::copy(original, trial + "/last-good");
    std::string flipped = whole;
    flipped[at] ^= 1;
    platform::writeFile(trial + "/save.db", flipped);
    openStores(trial);
    const int expected = noticeSays("已恢复到上次启动时的进度") ? ++restored, 1 : 2;
    EXPECT_EQ(plain().getInt("Day"), expected) << at;
    EXPECT_EQ(secure().getInt("Gold"), expected) << at;
    plain().setInt("Day", 3);
    flushStores();
    EXPECT_EQ(takeStoreNotice(), "") << at;
  }
  EXPECT_GE(restored, 6);
}

TEST(Stores, ALostKeyIsMendedAndALostFileIsSaid) {
  playTwoDays();
  std::filesystem::remove(folder() + "/install.key");
  openStores(folder());
  EXPECT_TRUE(noticeSays("进度没有丢失"));
  EXPECT_EQ(secure().getInt("Gold"), 2);
  closeStores();

  std::filesystem::remove(folder() + "/save.db");
  openStores(folder());
  EXPECT_TRUE(noticeSays("不见了，已恢复"));
  EXPECT_EQ(secure().getInt("Gold"), 2);
  plain().clear(), secure().clear();
  openStores(folder());
  closeStores();

  std::filesystem::rename(folder() + "/save.db", folder() + "/save.db-wal");
  openStores(folder());
  EXPECT_TRUE(noticeSays("不见了，游戏将从头开始")) << "a deleted game does not come back";
}

TEST(Stores, ALostLogCostsNeitherAnEarlierSittingNorAnImport) {
  const auto playAndBeKilled = [](const std::function<void()>& sitting) {
    const pid_t game = fork();
    if (game == 0) {
      openStores(folder());
      sitting();
      flushStores();
      _exit(0);
    }
    waitpid(game, nullptr, 0);
  };
  const auto dayWithoutTheLog = [] {
    std::filesystem::remove(folder() + "/save.db-wal");
    openStores(folder());
    const int day = plain().getInt("Day");
    closeStores();
    return day;
  };
  for (const int day : {1, 2}) playAndBeKilled([=] { plain().setInt("Day", day); });
  EXPECT_EQ(dayWithoutTheLog(), 1);
  playAndBeKilled([] { replaceSave([] { plain().setInt("Day", 3); }); });
  EXPECT_EQ(dayWithoutTheLog(), 3);
}

TEST(Stores, AFileFromBeforeTheChecksIsTakenOver) {
  playTwoDays();
  sqlite3* file = nullptr;
  sqlite3_open((folder() + "/save.db").c_str(), &file);
  ASSERT_EQ(sqlite3_exec(file, "DROP TABLE checks", nullptr, nullptr, nullptr), SQLITE_OK);
  sqlite3_close(file);
  for (const int day : {2, 3}) {
    openStores(folder());
    EXPECT_EQ(takeStoreNotice(), "");
    EXPECT_EQ(plain().getInt("Day"), day);
    plain().add("Day", 1);
  }
}

TEST(Stores, AKillDuringTheFirstStartIsNoDamage) {
  for (int round = 0; round < 40; ++round) {
    const std::string fresh = join(folder(), "/", round);
    const pid_t game = fork();
    if (game == 0) openStores(fresh), _exit(0);
    usleep(round * 400);
    kill(game, SIGKILL);
    waitpid(game, nullptr, 0);
    openStores(fresh);
    EXPECT_EQ(takeStoreNotice(), "") << round;
    closeStores();
  }
}

TEST(Stores, OfManyFirstStartsAtOnceNoneLosesAnything) {
  constexpr int kStarts = 12;
  int gate[2];
  ASSERT_EQ(pipe(gate), 0);
  for (int start = 0; start < kStarts; ++start) {
    if (fork() != 0) continue;
    close(gate[1]);
    char nothing;
    if (read(gate[0], &nothing, 1) != 0) _exit(1);
    openStores(folder());
    if (!takeStoreNotice().empty()) _exit(1);  // it knows that it saves nothing
    plain().add("Sittings", 1), secure().add("Sittings", 1);
    closeStores();
    _exit(0);
  }
  close(gate[0]), close(gate[1]);
  int saved = 0;
  for (int start = 0, status = 0; start < kStarts; ++start) wait(&status), saved += status == 0;

  openStores(folder());
  EXPECT_EQ(takeStoreNotice(), "");
  EXPECT_GT(saved, 0);
  EXPECT_EQ(plain().getInt("Sittings"), saved);
  EXPECT_EQ(secure().getInt("Sittings"), saved);
}

TEST(Stores, AKillDuringARecoveryHidesNoLossAndLeavesNoDraft) {
  playTwoDays();
  const std::string whole = platform::readFile(folder() + "/save.db").value();
  platform::writeFile(folder() + "/save.db", std::string(whole.size(), 'x'));
  for (int round = 0; round < 30; ++round) {
    const std::string trial = join(folder(), "/", round);
    std::filesystem::create_directory(trial);
    for (const char* name : {"/save.db", "/install.key", "/last-good"})
      std::filesystem::copy(folder() + name, trial + name);
    const pid_t game = fork();
    if (game == 0) openStores(trial), pause();
    usleep(round * 400);
    kill(game, SIGKILL);
    waitpid(game, nullptr, 0);

    openStores(trial);
    const std::string notice = takeStoreNotice();
    ASSERT_NE(notice.find("已恢复到上次启动时的进度"), notice.npos) << round;
    const std::string aside = notice.substr(notice.find("damaged-"), 9);
    EXPECT_TRUE(platform::fileExists(join(trial, "/", aside, "/save.db"))) << round << ": " << notice;
    EXPECT_EQ(secure().getInt("Gold"), 1) << round;
    openStores(trial);
    EXPECT_EQ(takeStoreNotice(), "") << round;
    closeStores();
    EXPECT_TRUE(platform::filesBelow(trial, ".unfinished").empty()) << round;
  }
}

TEST(Stores, ASecondRunIsToldOfTheFirst) {
  playTwoDays();
  int opened[2];
  ASSERT_EQ(pipe(opened), 0);
  const pid_t first = fork();
  if (first == 0) openStores(folder()), close(opened[1]), pause();
  close(opened[1]);
  char nothing;
  ASSERT_EQ(read(opened[0], &nothing, 1), 0);
  openStores(folder());
  kill(first, SIGKILL);
  waitpid(first, nullptr, 0);
  EXPECT_TRUE(noticeSays("另一个窗口"));
  openStores(folder());
  EXPECT_EQ(secure().getInt("Gold"), 2);
}

TEST(Stores, ADiskThatFillsInPlayIsSaidUntilThereIsRoomAgain) {
  openStores(folder());
  play("start world\nuntil area Scene_Start within 10");
  std::signal(SIGXFSZ, SIG_IGN);
  rlimit room{4096, RLIM_INFINITY};
  setrlimit(RLIMIT_FSIZE, &room);
  play(R"(protected Gold 885
          until text "无法写入存档" within 1
          wait 0.3
          press "确定"
          wait 30
          expect no text "无法写入存档"
          until text "无法写入存档" within 31)");
  room.rlim_cur = RLIM_INFINITY;
  setrlimit(RLIMIT_FSIZE, &room);
  play("until text \"存档已恢复写入\" within 1");
  openStores(folder());
  EXPECT_EQ(secure().getInt("Gold"), 885);
}
