/*
 * Takes the game's stores through the export and import of a save and checks that a good record
 * comes back whole and a bad one changes nothing. The stores become a record, the record JSON, and
 * the JSON an encrypted text that travels as a file or as clipboard pages; reading goes the other
 * way, with checks before the player confirms and the stores are written. Some tests call these
 * steps directly, others go through the menus. The last test moves keys of an older layout to
 * their present places.
 */
#include <sys/resource.h>
#include <sys/stat.h>

#include <algorithm>
#include <csignal>

#include "core/yard.h"
#include "items/Catalogue.h"
#include "items/Game_Items.h"
#include "items/Game_TankWeapon.h"
#include "items/PartCatalogue.h"
#include "menus/UI_2Jqv.h"
#include "save/SaveMembers.h"
#include "save/UI_Start.h"
#include "save/round_trip.h"

namespace {

// A record written by hand, and what `openssl enc -aes-128-ecb -a -A` makes of it with each key.
const std::string kByHand =
    R"({"Name": "雷班纳", "Game_timer": 3725, "Gold": 999999999, "Hunter_Lv": 4, "Items_hp1": 3, "Utatok_Door_OutDian_x": 0.1})";
const std::string kWithFirstKey =
    "FzSVShdoZLktVcGNSGmPnY6Exf3ofWYDTl6muIYuL4s5ek8xumGrzQ0WbfoNaYAtjPQB+/32bCY/STxwID99IjswK/SU12M4xDu76tfDWWj/"
    "gHLPEoBcTHRuPsZY9y0RTGp1QPFF3wzfGClnDkfSKl8HCCg/7u+JfiJLn+3kXT8=";
const std::string kWithSecondKey =
    "zqAnB4vYQlf7uhrfJOHWxglLj0XskGIGXaIh6IyIYaNy2gWsMGbm50uSiciazOoaVSEgPGFVA9/"
    "7LJwVAG3tlioR1QYNY4yq+gOodEHbRdNbiyRVjdxYXKLKOmwce3AiRaP3PWYjO8YZrdh/TtzWOyXAxnq52fT6c/e0R/L7DjU=";

const std::string& folder() { return platform::persistentFolder(); }

// Adds members to a record that is acceptable by itself, so a refusal is due to what was added.
// The text must hold at least one member and no comma at its end, because one already stands
// before it.
std::string recordWith(const std::string& members) { return R"({"Name": "阿铁", "Game_timer": 9, )" + members + "}"; }

std::string repeated(const std::string& text, int times) {
  std::string all;
  while (times-- > 0) all += text;
  return all;
}

// An array with one entry that is not blank.
std::string listOf(const char* name, int length, int index, const std::string& value) {
  // The kind of blank follows the value: a quoted value is surrounded by empty texts, a number by
  // zeros. For length 3, index 1 and value 5 the list is [0,5,0]. The index must be below the
  // length.
  const std::string blank = value.starts_with('"') ? "\"\"" : "0";
  return join('"', name, "\": [", repeated(blank + ",", index), value, repeated("," + blank, length - index - 1), "]");
}

std::string everythingStored() {
  std::string all;
  // Writes each key as text, whole number and fraction, because the type behind a key is not known
  // here. A change of any of the three makes two snapshots differ.
  for (const Store* store : {&plain(), &secure()})
    for (const std::string& key : store->keys())
      all += join(key, '=', store->getText(key), store->getInt(key), store->getFloat(key), '\n');
  return all;
}

bool passes(const std::string& json) {
  // Reading a text may leave the second key chosen, so the first is set again and a call does not
  // depend on the one before.
  Game_Save::Key = Game_Save::other_Key[0];
  Game_Save::Read_Data(0, Game_Save::Encrypt(json));
  return UI_Start::IsCanRead;
}

void confirm() { play("wait 0.5\npress \"确定读取\"\nuntil text \"成功读取\" within 2"); }

// Does in memory what an export and an import do to the stores. The flaw is checked before they
// are cleared. A failed ASSERT leaves only this function, so the caller goes on with the old
// contents.
void carryStoresOver() {
  const Value record = Value::fromJson(Value::fromStores().toJson()).value();
  ASSERT_EQ(record.flaw(), "");
  plain().clear(), secure().clear();
  record.writeToStores();
}

TEST(Record, HasTheShapeOfTheFileFormat) {
  std::array<int, 3> singles{}, arrays{};
  std::string order;
  for (const SaveMember& member : saveMembers()) {
    // Sorts members by whether they have a length and by the type of their blank. A member that is
    // added, dropped or given another type changes a count, and the runs of names below catch a
    // changed order.
    ++(member.length ? arrays : singles)[member.rule.blank.index()];
    order += member.name + " ";
  }
  EXPECT_EQ(singles, (std::array{480, 36, 52}));
  EXPECT_EQ(arrays, (std::array{62, 11, 25}));
  for (const char* run : {"Ship_Have RentShipID_Before Ship_Name ", "Items_MoonCake Items_SpecialSkill_15 ",
                          "Items_IceCola Task_Main_ID ", "Contribution_On App_Version "})
    EXPECT_NE(order.find(run), order.npos) << run;

  secure().setInt("Hunter_Lv", 4);
  plain().setText("Use_Fupao_0", "TankWeaponList_Fupao7");
  const std::string json = Value::fromStores().toJson();
  // Only a level and one weapon were stored, so these show what is written for the rest. The comma
  // at the end of a part keeps a longer number from matching, and fractions must keep their
  // decimal point.
  for (const char* part : {"\"Hp\": 99999999,", "\"Skill_Points\": 12,", "_Rot\": 98.36685,",
                           "_BestTimer\": 1000000000.0,", "_winner\": \"希德\","})
    EXPECT_NE(json.find(part), json.npos) << part;
  // What lies under Use_Fupao_0 appears as entry 1 of this list, so the place in the list stands
  // for the kind of weapon.
  EXPECT_EQ(Value::fromStores().text("Player_WeaponList", 1), "TankWeaponList_Fupao7");
}

TEST(Record, CarriesListsOnlyAsFarAsTheyCount) {
  secure().setText("Name", "阿铁");
  // Entry 2 is left out, so the list counts as ending after 1 and entry 3 must be lost.
  for (const int entry : {0, 1, 3}) plain().setText(join("Kill_NpcName_", entry), join("ant_", entry));
  plain().setInt("Kill_NpcName_Value_1", 12);
  // Both get the same message, but only Kaluo gets the key that says the contact exists. Louis's
  // message must therefore not travel.
  for (const char* id : {"Louis", "Kaluo"}) plain().setText(join("Email_", id, "_Message_9"), "在吗\n[FFC300]回来");
  plain().setInt("Email_Kaluo", 1);
  plain().setFloat("Ship3_StartPos_x", 5);
  plain().setInt("Ship12_Bullet_Weapon_2", 7);
  plain().setInt("Apc_Apostle9Essence_Have", 1);
  carryStoresOver();

  // The count was stored beside the name, in entry 1 of two lists. The import must also put it
  // under a key made from the name.
  EXPECT_EQ(plain().getInt("Kill_ant_1"), 12);
  EXPECT_EQ(plain().getText("Email_Kaluo_Message_9"), "在吗\n[FFC300]回来");
  EXPECT_EQ(plain().getInt("Ship12_Bullet_Weapon_2"), 7);
  EXPECT_EQ(plain().getInt("Apc_Apostle9Essence_Have"), 1);
  for (const char* key : {"Kill_NpcName_3", "Email_Louis_Message_9", "Ship3_StartPos_x", "OpenMap_Coordinates_List0"})
    EXPECT_FALSE(plain().has(key)) << key;
}

TEST(Record, GivesBackWhatTheOwnersOfItsKeysExpect) {
  secure().setText("Name", "阿铁");
  secure().setText("TankWeaponList_Chassis2_CanSetWeaponPos", "");
  Game::Boss_SetKillTimer("Boss_StarAnt", 83);
  plain().setText("TankTrailer_TagTownID", "Scene_Rock");
  plain().setInt("TankTrailer_OutDianID", 4);
  plain().setFloat("Apostle9_V3_x", -3.5f), plain().setFloat("Apostle9_V3_rotZ", 0);
  // A value that changes a little with each passage would look right after one, so there are two.
  for (int time = 0; time < 2; ++time) carryStoresOver();

  EXPECT_EQ(secure().getText("TankWeaponList_Chassis2_CanSetWeaponPos"), "000");
  EXPECT_EQ(plain().getFloat("Boss_StarAnt_KillTimerBest"), 83);
  EXPECT_EQ(plain().getFloat("Boss_Ufo_KillTimerBest"), 1e9f);
  EXPECT_EQ(plain().getText("TankTrailer_TagTownID"), "Scene_Rock");
  // The second argument is what a missing key gives. Utatok_Pos_x was not stored and must stay
  // missing, so 50 comes back; the rotZ of 0 was stored and must come back as 0 and not as 57.
  EXPECT_EQ(plain().getFloat("Utatok_Pos_x", 50), 50);
  EXPECT_EQ(plain().getFloat("Apostle9_V3_rotZ", 57), 0);
}

TEST(Record, AcceptsTheKeysOfVoyagesRentalsAndFaxes) {
  secure().setText("Name", "阿铁");
  // The stores are not reset between the states, so each is laid over what the one before left.
  // The check itself is the one for a flaw in carryStoresOver.
  for (const char* state : {
           "plain User_Num 4\nplain User_ShipID 1\nplain TagScene_ID_Ship \"Scene_Lado\"\n"
           "plain save_Tank_mapID \"Scene_ShipInRoom\"\nplain Ship1_StartMapID \"Scene_Fog\"",
           "plain User_Num 1\nplain TagScene_ID_Human \"Scene_ShipInRoom\"\n"
           "plain TagOutDian_ID_Human \"OutDian_Scene_ShipInRoom\"",
           "plain TagScene_ID_Human \"Scene_Lado\"\nplain TagOutDian_ID_Human \"OutDian_Scene_Ship_OutPos\"",
           "plain TagOutDian_ID_Human \"OutDian_FixedPointFax\"\nplain Scene_FixedPointFax \"Scene_Lado_North1\"",
           "plain save_RentTank_mapID 999999999\nplain save_Tank_x 9999999.0\nplain save_Coordinates_X 1e9",
       }) {
    play(state);
    carryStoresOver();
  }
  EXPECT_EQ(Location::stored("Ship", Location::home()).arrival, Location::home().arrival) << "boarding stores none";
}

TEST(Export, APlayedGameGoesOnFromTheFile) {
  carrySave([] {
    play("start world\nuntil area Scene_Start within 10");
    startInYard();
    for (const parts::Kind kind : parts::Kinds)
      for (const std::string& model : PartCatalogue::of(kind).ids()) Game_TankWeapon::GetTagWeapon(model, 0);
    // One item is taken with a number of 0, which leaves something in the table that is not held
    // and must not be listed later.
    for (const std::string& id : savedItems()) Game_Items::Get_Items(id, id == "Items_IceCola" ? 0 : 2, false);
    Game::SaveNpcDead("Boss_StarAnt", true);
    runSeconds(2);
  });
  EXPECT_EQ(plain().getInt("Kill_Boss_StarAnt"), 1);
  int entry = 0;
  for (const std::string& id : savedItems()) {
    if (Game_Items::GetNum(id) == 0) continue;
    // The list has no gaps: entry moves on only for an item that is held, while the outer loop
    // walks the whole table. The key after the last one must be empty.
    EXPECT_EQ(plain().getText(Game_Items::listKey(entry++)), id);
  }
  // If nothing had been imported, the loop would skip every item and pass; this number rules that
  // out.
  EXPECT_GT(entry, 200);
  EXPECT_EQ(plain().getText(Game_Items::listKey(entry)), "") << "what is not held is not listed";
}

TEST(Export, AnItemThatIsNewInTheTableTravelsToo) {
  auto& table = const_cast<Node&>(dataFile("tables/items")).items;  // as a later version would have it
  // Puts a copy of the last row in front and renames it, which makes a valid item that the table
  // did not have. The loaded table itself is changed, hence the const_cast.
  table.insert(table.begin(), table.back());
  std::ranges::find(table.front().items, "id", &Node::key)->text = "Items_Souvenir";
  secure().setText("Name", "阿铁");
  secure().setInt("Items_Souvenir", 3), secure().setInt("Items_IceCola", 1);
  carryStoresOver();
  EXPECT_EQ(secure().getInt("Items_Souvenir"), 3);
  Game_Save::ShowItems();
  // The new item stands first in the table but second in the list, so the list does not simply
  // follow the rows.
  EXPECT_EQ(plain().getText(Game_Items::listKey(0)), "Items_IceCola");
  EXPECT_EQ(plain().getText(Game_Items::listKey(1)), "Items_Souvenir");
}

TEST(Export, ADeletedGameComesBackFromItsPages) {
  onAnotherDevice([] {
    openStores(folder());
    play("protected Name \"阿铁\"\nprotected Gold 885\nstart world\nuntil area Scene_Start within 10");
    startInYard();
    play(
        "key Escape\npress \"游戏设置\"\npress \"存档工具\"\nwait 0.2\npress \"导出存档\"\n"
        "until text \"导出存档成功\" within 1\npress \"确定\"\npress \"复制存档\"\nwait 0.2");
    for (int page = 1; page <= Game_Save::CopyBuffer_Max; ++page) {
      play(join("press \"复制本页\"\nexpect text \"[第", page, "页] 到剪贴板\"\npress \"确定\"\npress \"下一页\""));
      // Changes the line ends and adds a blank and a line break, as a text may come back from
      // another program. The pages must still fit together.
      platform::writeFile(join(folder(), "/page", page), replaceAll(platform::clipboard(), "\n", "\r\n") + " \n");
    }
    // Clears the game, so the page files written before are what the import has to work from.
    platform::startAfresh();
    loop::shutDown();
  });
  openStores(folder());
  play("expect protected Gold absent\nstart\npress \"粘贴存档\"\nwait 0.3");
  // Ends at the first number without a file, so the pages need not be counted here.
  for (int page = 1; const auto copied = platform::readFile(join(folder(), "/page", page)); ++page) {
    platform::clipboard(*copied);
    play("press \"粘贴本页\"\npress \"Next\"");
  }
  play("press \"读取\"");
  confirmImport();
  // Opens the stores again, so that the 885 comes from the disk and not from memory.
  openStores(folder());
  EXPECT_EQ(secure().getInt("Gold"), 885);
}

TEST(Export, AFileThatCannotBeWrittenIsNoSuccess) {
  play("start world\nuntil area Scene_Start within 10");
  startInYard();
  // An ordinary file takes the place of the folder, so the export cannot create anything in it.
  platform::writeFile(Game_Save::FilePath(), "a file where the folder should be");
  Game_Save::SetSave = true;
  play("wait 1\nexpect no text \"导出存档\"\nkey Escape\nuntil text \"导出存档失败\" within 1");
  // The request is dropped after a failure too, or it would be tried over and over, and there must
  // be no pages to copy.
  EXPECT_FALSE(Game_Save::SetSave);
  EXPECT_EQ(Game_Save::CopyBuffer_Length, 0);
}

TEST(ClipboardPages, OnlyAHeaderIsCutAndOnlyAPageFits) {
  Game_Save::CopyBuffer_View(std::string(20'000, 'A'));
  // Pages hold 10,000 characters. A text of exactly 20,000 fills two, and still a third, empty one
  // is counted.
  EXPECT_EQ(Game_Save::pageHeader(), "第001/003页-当前10000字符-总共0020000字符\n\n");
  // Taken before the current page changes, since pageHeader describes the page that CopyBuffer_Now
  // points to.
  const std::string full(10'000, 'A'), first = Game_Save::pageHeader();
  Game_Save::CopyBuffer_Now = 2;
  // In order: a header is cut off, a page without one is taken as it is, a header alone gives an
  // empty page, a text that merely resembles a header stays except for its blank, and one
  // character too many is refused.
  const std::pair<std::string, std::optional<std::string>> cases[] = {{first + full, full},
                                                                      {full, full},
                                                                      {Game_Save::pageHeader(), ""},
                                                                      {"第1页 A", "第1页A"},
                                                                      {first + full + "A", {}}};
  for (const auto& [pasted, stored] : cases) {
    // Emptied before each case, so that a refusal shows as no value and not as the page of the
    // case before.
    Game_Save::CopyBufferInput_all[0].reset();
    Game_Save::CopyBuffer_Input(pasted);
    EXPECT_EQ(Game_Save::CopyBufferInput_all[0], stored);
  }
  EXPECT_NE(UI_Start::Tip.find("字符数过多"), std::string::npos);
}

TEST(ClipboardPages, OfTwoExportsAreNoExport) {
  play("start");
  // Behaves like copying one page of an export of the given length. The first index chooses the
  // header and the second the place where the pasted text goes, so both must be the same page.
  const auto paste = [](std::size_t length, int page) {
    Game_Save::CopyBuffer_View(std::string(length, 'A'));
    Game_Save::CopyBuffer_Now = Game_Save::CopyBufferInput_Now = page;
    Game_Save::CopyBuffer_Input(Game_Save::pageHeader() + Game_Save::CopyBuffer_all[page]);
  };
  const auto answer = [] {
    // Cleared first, so that the answer belongs to this reading and not to an earlier one.
    UI_Start::Tip.clear();
    Game_Save::CopyBuffer_Read();
    return UI_Start::Tip;
  };
  // 25,000 characters make three pages that belong together. They pass as pages and fail only
  // because a row of A is no save.
  for (const int page : {0, 1, 2}) paste(25'000, page);
  EXPECT_NE(answer().find("数据错误"), std::string::npos);
  // Now page 1 is from a text of 19,000 characters and page 2 still from the longer one, which the
  // answer must say by its number.
  paste(19'000, 0);
  EXPECT_NE(answer().find("第2页与之前的各页不是同一次导出"), std::string::npos);
  paste(19'000, 1);  // the third page is left over now
  EXPECT_NE(answer().find("数据错误"), std::string::npos);
}

TEST(Import, ATextOfAnotherToolIsReadWithEitherKeyAndKeepsTheOldSave) {
  openStores(folder());
  play("protected Gold 5\nstart");
  // This cipher mode gives the same output for the same text and key, so the game's result can be
  // compared letter by letter.
  EXPECT_EQ(Game_Save::Encrypt(kByHand), kWithFirstKey);
  // The second text carries a byte order mark and a Windows line end, which editors add and the
  // reading must drop.
  for (const std::string& text : {kWithFirstKey, "\xef\xbb\xbf" + kWithSecondKey + "\r\n"}) {
    Game_Save::Read_Data(0, text);
    // 3725 seconds are 3600 + 2 * 60 + 5, shown as 1:02:05.
    play("wait 0.1\nexpect text \"游戏时间：1:02:05\"");
  }
  // The key that opened the text stays chosen.
  EXPECT_EQ(Game_Save::Key, Game_Save::other_Key[1]);
  confirm();
  play(
      "expect protected Gold == 999999999\nexpect plain Skill_Points == 12\nexpect plain ItemsList_0_Id == "
      "\"Items_hp1\"");
  // The replaced game is kept in a folder of its own, still with its 5 gold.
  openStores(folder() + "/replaced-1");
  EXPECT_EQ(secure().getInt("Gold"), 5);
}

TEST(Import, TheChecksComeInTheirOrderAndShowAStrangersTextAsText) {
  play("protected Name \"阿铁\"\nprotected Game_timer 8\nstart");
  // Each record passes the checks before the one it is meant for. The third has a negative amount
  // of gold as well, yet the version is named, so that check comes earlier. Brackets in a
  // stranger's name or version must appear as typed and not act as colour codes.
  const std::pair<const char*, const char*> cases[] = {
      {R"({"Name": "[00FF00]乙", "App_Version": "9"})", "[  阿铁 / [00FF00]乙  ]"},
      {R"({"Name": "阿铁", "Game_timer": 8, "App_Version": "9"})", "存档时间需高于本地存档"},
      {R"({"Name": "阿铁", "Game_timer": 9, "App_Version": "99.[FFFFFF]", "Gold": -1})",
       "版本低于存档版本[99.[FFFFFF]]"},
      {R"({"Name": "阿铁", "Game_timer": 9, "App_Version": "0.0.99", "Gold": -1})", "Gold"},
  };
  for (const auto& [json, answer] : cases) {
    EXPECT_FALSE(passes(json));
    play(join("wait 0.1\nexpect text \"", answer, '"'));
  }
}

TEST(Import, HostileTextsAreRefusedAtOnceAndChangeNothing) {
  play("start");
  // These are wrong as a whole: not an object, cut short, without a proper name or time, with
  // bytes after the end, or so large or deeply nested that a careless reader would run long or
  // exhaust the stack.
  std::vector<std::string> texts = {
      "",
      "[]",
      "{}",
      "null",
      R"({"Name": "阿铁", "Game_timer": 9)",
      R"({"Name": "阿铁", "Game_timer": 2147483647})",
      R"({"Game_timer": 9})",
      R"({"Name": "[FF0000]甲", "Game_timer": 9})",
      R"({"Name": " 甲", "Game_timer": 9})",
      R"({"Name": "一二三四五六七八九十一二三", "Game_timer": 9})",
      R"({"Name": "甲\n乙", "Game_timer": 9})",
      "{\"Name\": \"\xff\xfe\", \"Game_timer\": 9}",
      recordWith("\"Gold\": 1") + std::string("\0x", 2),
      "[" + repeated("{},", 240'000) + "{}]",
      std::string(1'000'000, '['),
      "{" + repeated("\"a\":1,", 400'000) + "\"a\":1}",
      recordWith("\"Gold\": " + std::string(2'000'000, '9')),
      recordWith("\"Gold\": 1") + std::string(4 << 20, ' '),
      "{\"Game_timer\": 9, \"Name\": \"" + repeated("[", 100'000) + repeated("FF0000]", 100'000) + "\"}"};
  // One wrong member each inside a good record, so nothing else can cause the refusal. Some sit
  // just past a limit: 4294967297 would turn into 1 if cut to 32 bits, and 1e39 is too large for a
  // float.
  for (const std::string& members :
       std::initializer_list<std::string>{R"("Gold": 1, "Gold": 2)",
                                          R"("Gould": 1)",
                                          R"("Gold": "1")",
                                          R"("Gold": 1.5)",
                                          R"("Gold": null)",
                                          R"("Gold": true)",
                                          R"("Gold": [1])",
                                          R"("Gold": -1)",
                                          R"("Gold": 1000000000)",
                                          R"("Hp": 4294967297)",
                                          R"("Items_hp1": -3)",
                                          R"("Hunter_Lv": 0)",
                                          R"("Hunter_Lv": 2147483647)",
                                          R"("User_Num": 2)",
                                          R"("User_ShipID": 13)",
                                          R"("TankTrailer_OutDianID": 14)",
                                          R"("save_Tank_x": 1e39)",
                                          R"("save_Tank_x": NaN)",
                                          R"("RwTankName": 7)",
                                          R"("Pet_Name": "\u0000")",
                                          R"("Pet_Name": "\ud800")",
                                          "\"Pet_Name\": \"" + std::string(101, 'a') + '"',
                                          R"("App_Version": "0.x")",
                                          R"("TagScene_ID_Tank": "")",
                                          R"("TagScene_ID_Tank": "Scene_Nowhere")",
                                          R"("TagScene_ID_Tank": "../lado/Scene_Lado")",
                                          R"("TagScene_ID_Tank": "gate")",
                                          R"("TagOutDian_ID_Tank": "Scene_Lado")",
                                          R"("QuickKey_1_Tank": "Gold")",
                                          R"("Skill_SpecialWeaponID": "Items_SpecialSkill_5")",
                                          R"("HumanWeapon5_SetList_1": "Items_LensRedCrystal")",
                                          R"("Save_Password_Num": "02")",
                                          R"("LodiaPredatorDoor_state": "0")",
                                          R"("Ship_Hp": [1, 2])",
                                          R"("Ship_Hp": 1)",
                                          listOf("Ship_Hp", 14, 0, "1"),
                                          listOf("TankWeaponList_Chassis_Id", 48, 0, "\"Chassis99\""),
                                          listOf("TankWeaponList_Power_Id", 48, 47, "\"Zhupao1\""),
                                          listOf("TankWeaponList_Zhupao_Lv", 48, 0, "101"),
                                          listOf("TankWeaponList_Chassis_CanSetWeaponPos", 48, 0, "\"129\""),
                                          listOf("Use_WeaponList_Cpu", 3, 0, "\"TankWeaponList_Cpu48\""),
                                          listOf("Player_WeaponList", 3, 0, "\"TankWeaponList_Power0\""),
                                          listOf("Kill_NpcName", 1000, 0, "\"NpcName_0\""),
                                          listOf("Kill_NpcName", 1000, 0, "\"NpcName_Value_0\""),
                                          listOf("OpenMap_Coordinates_List", 122, 1, "\"1\"")})
    texts.push_back(recordWith(members));

  const std::string before = everythingStored();
  for (const std::string& text : texts) {
    // An accepted record comes before every bad one, so a result left over from it would be
    // noticed as a wrong yes.
    ASSERT_TRUE(passes(recordWith("\"Gold\": 1")));
    // std::clock measures processor time, so a busy machine does not make the limit fail.
    const std::clock_t begun = std::clock();
    EXPECT_FALSE(passes(text)) << text.substr(0, 120);
    EXPECT_LT(std::clock() - begun, 5 * CLOCKS_PER_SEC) << text.substr(0, 120);  // under the sanitizers too
  }
  // Asks for the writing although the last text was refused. The stores must still be the same
  // after the game has had time to act on it.
  Game_Save::IsReadJsonData = true;
  runSeconds(1.1f);
  EXPECT_EQ(everythingStored(), before);
}

// Every whole number of a game as high, or as low, as its rule lets it be.
void storeExtremes(bool highest) {
  for (const SaveMember& member : saveMembers()) {
    // Texts and fractions are left alone, and so is Dead_save.
    if (!std::holds_alternative<int>(member.rule.blank) || member.name == "Dead_save") continue;
    // The sizes fall, so the first one that the rule allows is the extreme among them. With
    // highest false they are tried as negatives from the lowest up to 0. If the rule allows none,
    // the key stays as it was.
    for (const int size : {999'999'999, 360'000'000, 100, 99, 30, 13, 12, 10, 9, 8, 5, 4, 2, 1, 0}) {
      const int value = highest ? size : -size;
      if (!member.rule.allows(value)) continue;
      for (const SaveMember::Entry& entry : member.entries) member.store->setInt(entry.key, value);
      break;
    }
  }
}

class ExtremeRecord : public testing::TestWithParam<std::tuple<bool, int>> {};
// Two extremes and four bodies make eight tests.
INSTANTIATE_TEST_SUITE_P(Import, ExtremeRecord,
                         testing::Combine(testing::Bool(), testing::Values(kOwnTank, kHunter, kShip, kRentedTank)));

TEST_P(ExtremeRecord, GivesAGameThatRunsAndCanBeExportedAgain) {
  const auto [highest, body] = GetParam();
  secure().setText("Name", "阿铁");
  storeExtremes(highest);
  for (const parts::Kind kind : parts::Kinds)
    secure().setText(parts::instanceKey(kind, 0) + "_Id", parts::word(kind) + "1");
  // Set after storeExtremes, which writes to whole-number members and could replace the town and
  // the body chosen here.
  secure().setInt("Town_Save_Lado", 1);
  plain().setInt("User_Num", body);
  carryStoresOver();

  play("start world\nuntil area Scene_Lado within 20\nwait 4");
  UI_All::AllClose();
  for (const int page : {UI_2Jqv::kWarehouse, UI_2Jqv::kFax, UI_2Jqv::kTaskList, UI_2Jqv::kMap, UI_2Jqv::kHunterPage,
                         UI_2Jqv::kPetPage, UI_2Jqv::kMail, UI_2Jqv::kEquipment}) {
    // Three frames let a page be built and drawn from the extreme values; an index or size out of
    // range would come to light here.
    UI_2Jqv::open(page);
    runFrames(3);
  }
  EXPECT_EQ(Value::fromStores().flaw(), "");
}

TEST(Import, WhatNoRecordCarriesIsMadeToFitIt) {
  play(R"(plain HumanWeapon5_SetList_1_Temp "Items_LensAtkLv3"
          plain Ship1_StartCoordinates_X 55.0
          plain CpuSet_ReactionTime 0
          start)");
  // Each pair names the key that places something in the ship's hold and who must be recorded as
  // aboard after the import.
  for (const auto& [hold, boarder] : {std::pair{"save_Tank_mapID", kOwnTank},
                                      {"save_RentTank_mapID", kRentedTank},
                                      {"Scene_FixedPointFax", kHunter}}) {
    // An import must be newer than the local game. The round before left a time of 9, which the
    // next record with 9 would not exceed.
    secure().setInt("Game_timer", 0);
    ASSERT_TRUE(passes(recordWith(join('"', hold, R"(": "Scene_ShipInRoom")"))));
    confirm();
    EXPECT_EQ(plain().getInt("save_Ship_PlayerIn", -1), boarder);
    // The message must be gone first, or the next round's confirm would be satisfied by the old
    // one.
    play("until no text \"成功读取\" within 3");
  }
  // What was set before the import is treated in different ways: the ship's start coordinate must
  // vanish, while the reaction time of 0 must stay and not be taken for a missing value.
  play(R"(start world
          until area Scene_Start within 10
          expect plain HumanWeapon5_SetList_1 == "Items_LensAtkLv1"
          expect plain Ship1_StartCoordinates_X absent
          expect plain Items_ShipKey1_name == "船舰-启动钥匙"
          expect plain CpuSet_Intercept == 1
          expect plain CpuSet_ReactionTime == 0)");
}

TEST(Import, APipeInPlaceOfTheFileIsNotWaitedFor) {
  platform::createFolder(Game_Save::FilePath());
  // Opening a pipe for reading normally blocks until somebody writes. Nobody does, so the answer
  // within a second shows that the game did not wait.
  ASSERT_EQ(mkfifo(Game_Save::JsonPath().c_str(), 0600), 0);
  play("start\npress \"导入存档\"\nwait 0.5\npress \"搜索存档\"\nuntil text \"无法读取，数据错误！\" within 1");
}

TEST(Import, WhatWasConfirmedIsWhatIsWritten) {
  play("start");
  ASSERT_TRUE(passes(recordWith("\"Gold\": 1")));
  play("wait 0.5\npress \"确定读取\"");
  // A second record arrives after the player has confirmed the first but before the success is
  // shown. The gold must come from the first.
  Game_Save::CopyBuffer_Input(Game_Save::Encrypt(recordWith("\"Gold\": 2")));
  Game_Save::IsReadCopyBuffer = Game_Save::IsRead = true;
  play("until text \"成功读取\" within 2\nexpect protected Gold == 1");
}

TEST(Import, AFullDiskLeavesTheOldGame) {
  openStores(folder());
  play("protected Gold 5\nstart");
  ASSERT_TRUE(passes(recordWith("\"Gold\": 1")));
  const std::string before = everythingStored();
  // A write past the size limit raises this signal, which would end the process. Ignored, it lets
  // the write fail with an error that the game can handle.
  std::signal(SIGXFSZ, SIG_IGN);
  const rlimit roomForTheCopyOnly{60'000, RLIM_INFINITY};
  setrlimit(RLIMIT_FSIZE, &roomForTheCopyOnly);
  play("wait 0.5\npress \"确定读取\"\nuntil text \"原有进度没有改变\" within 2\nexpect no text \"成功读取\"");
  EXPECT_EQ(everythingStored(), before);
  // The first comparison looks at the stores in memory. Opening them again makes sure that the
  // disk was not half written either.
  openStores(folder());
  EXPECT_EQ(everythingStored(), before);
}

TEST(Import, TheDesktopsDialogChoosesAFileOrItsLackIsSaid) {
  // With only the save folder in PATH no dialog program can be found, which gives the first
  // answer. The display is set so that its lack is not the reason.
  setenv("PATH", folder().c_str(), 1), setenv("DISPLAY", ":99", 1);
  play(
      "start\npress \"导入存档\"\nwait 0.5\npress \"选择文件\"\nuntil text \"没有可用的文件对话框\" within 1\npress "
      "\"知道了\"");

  // The name holds blanks, a semicolon and a shell substitution. It has to be used as a plain file
  // name; a shell given it unquoted would split it and run part of it.
  const std::string file = folder() + "/my $(save); 存档.txt", dialog = folder() + "/zenity";
  platform::writeFile(file, kWithFirstKey);
  // Stands in for the dialog program: it prints the chosen path and ends.
  platform::writeFile(dialog, "#!/bin/sh\necho '" + file + "'\n");
  chmod(dialog.c_str(), 0700);
  play("press \"选择文件\"");
  // The script is a separate process that needs real time, so each check sleeps 10 milliseconds
  // before it looks at the flag.
  EXPECT_TRUE(runUntil([] { return usleep(10'000), UI_Start::IsCanRead; }, 60));
}

TEST(Revision, OldKeysMoveOnceAndOverwriteNothing) {
  // Fills all slots for this kind, so that the old Cpu4 finds no room and has to stay under its
  // old key.
  for (int slot = 0; slot < Game_TankWeapon::ListMax; ++slot)
    secure().setText(parts::instanceKey(parts::Kind::Cpu, slot) + "_Id", "Cpu1");
  // Old numbers lie one above the slots: Se3 goes to slot 2 and the timer of Chassis5 to slot 4.
  // Zhupao2 would go to slot 1, but Zhupao9 is there, so it must take slot 0 and bring its 17
  // rounds along.
  play(R"(protected TankWeaponList_Zhupao1_Id "Zhupao9"
          protected Save_Items_Display_Num "000000001"
          plain Zhupao2_Have 1
          plain Zhupao2_Bullet 17
          plain Se3_Have 1
          plain Cpu4_Have 1
          plain Chassis5_Have 1
          plain USEtimer5_Num 2.5
          plain Items_repairkit 4)");
  Game_Save::Revision();
  const std::string once = everythingStored();
  // The second run must find nothing left to move, even though Cpu4_Have still lies under its old
  // key.
  Game_Save::Revision();
  EXPECT_EQ(everythingStored(), once);
  play(R"(expect protected TankWeaponList_Zhupao1_Id == "Zhupao9"
          expect protected TankWeaponList_Zhupao0_Id == "Zhupao2"
          expect protected TankWeaponList_Zhupao0_Bullet == 17
          expect protected TankWeaponList_Se2_Id == "Se3"
          expect protected TankWeaponList_Chassis4_UseExp_Timer == 2.5
          expect plain Cpu4_Have == 1
          expect protected Human_Weapon_2_Have == 1
          expect protected Items_repairkit0 == 4
          expect plain ItemsList_0_Id == "Items_repairkit0")");
  // The text is written out to its full length of 2 + 1008 = 1010 characters, so that later reads
  // at a fixed position find a digit.
  EXPECT_EQ(secure().getText("Save_Password_Num"), "01" + std::string(1008, '0'));
  EXPECT_EQ(secure().getText("Save_Items_Hide_Num").substr(218, 4), "0110");
}

}  // namespace
