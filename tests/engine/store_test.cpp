#include <sys/wait.h>
#include <unistd.h>

#include <csignal>

#include "engine/platform.h"
#include "support/testing.h"

namespace {
const std::string& folder() { return platform::persistentFolder(); }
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
