#include "save/Game_Save.h"

#include <utility>

#include "core/ClockText.h"
#include "core/Game.h"
#include "core/Locations.h"
#include "core/Pacing.h"
#include "core/Version.h"
#include "engine/chosen_file.h"
#include "engine/codec.h"
#include "engine/platform.h"
#include "engine/save_file.h"
#include "engine/ui/ui.h"
#include "hud/UI_All.h"
#include "hud/UI_fire.h"
#include "items/Human_Weapon_all.h"
#include "save/UI_Start.h"
#include "save/Value.h"

COMPONENT(Game_Save);

namespace {

const std::string& Red = UI_All::Color_Red;
const std::string& Yellow = UI_All::Color_Yellow;
const std::string& Blue = UI_All::Color_Blue;
const std::string& Grey = UI_All::Color_Grey;

constexpr std::size_t kLongestText = 4 << 20;  // bytes; the fullest save has a quarter of it
constexpr int kDepthBelowTip = 8999;
constexpr const char* kBadData = "无法读取，数据错误！";

std::optional<Value> Read_Value;  // it has passed every check
platform::FileDialog OpenFileDlg;

std::vector<std::string> cipherKeys() { return setting<std::vector<std::string>>("saveCipherKeys"); }

const DataCheck check("save cipher", [](Problems& problems) {
  problems.require(cipherKeys().size() == 2, "there must be two keys");
  for (const std::string& key : cipherKeys()) problems.require(key.size() == 16, "a key has 16 bytes");
});

// One short line without colours, whatever the record holds.
std::string shown(const std::string& stranger) {
  std::string line = firstCharacters(stranger, 24);
  std::erase_if(line, [](unsigned char c) { return c < ' '; });
  return text::literal(line);
}

std::string whoAndHowLong(const Value& record) {
  return join(Yellow, "[ ", shown(record.Name()), " ]\n", Blue, "游戏时间：", clockText(record.Game_timer()));
}

// Why this record may not replace the local game; empty when it may.
std::string objectionTo(const Value& record) {
  if (platform::version().empty()) return Red + "获取版本号失败！";
  if (const std::string name = secure().getText("Name"); !name.empty() && name != record.Name())
    return join(Red, "读取存档失败！使用者不符合！\n", Yellow, "[  ", Red, shown(name), Yellow, " / ", Blue,
                shown(record.Name()), Yellow, "  ]");
  if (record.Game_timer() <= secure().getInt("Game_timer"))
    return join(whoAndHowLong(record), Red, "\n读取存档失败！存档时间需高于本地存档！");
  if (versionNumbers(platform::version()) < versionNumbers(record.App_Version()))
    return join(Red, "读取存档失败！版本低于存档版本[", shown(record.App_Version()), "]");
  // Last: a newer version knows ids that this one does not, and is better named for what it is.
  if (const std::string flaw = record.flaw(); !flaw.empty()) return join(Red, kBadData, "\n", Grey, flaw);
  return {};
}

// Asks for the first that is missing.
bool mayUseFiles() {
  for (const char* name : {"android.permission.WRITE_EXTERNAL_STORAGE", "android.permission.READ_EXTERNAL_STORAGE"}) {
    if (platform::hasPermission(name)) continue;
    platform::requestPermission(name);
    return false;
  }
  return true;
}

void forgetRecord() {
  Read_Value.reset();
  UI_Start::IsCanRead = false;
}

// Once the player has confirmed a record, or started the game, nothing takes its place.
bool mayRead() { return !Game_Save::IsReading && !Game_Save::IsReadJsonData && !UI_Start::GameStart; }

// Keys that no record carries, and that would do harm if they were missing or still told of the replaced game.
void settleWhatIsNotCarried() {
  int boarder = kHunter;
  for (const int vehicle : {kRentedTank, kOwnTank})
    if (Parking(locationNameOf(vehicle)).area() == "Scene_ShipInRoom") boarder = vehicle;
  plain().setInt("save_Ship_PlayerIn", boarder);

  for (int ship = 1; ship < Game::kShipSlots; ++ship)
    for (const char axis : {'X', 'Y'}) plain().erase(join("Ship", ship, "_StartCoordinates_", axis));
  Human_Weapon_all::keepLenses();  // or an unfinished try-out would be undone on the imported lenses
  for (const char* ability : {"CpuSet_Intercept", "CpuSet_ReactionTime"})  // on, as when a control system is mounted
    if (!plain().has(ability)) plain().setInt(ability, 1);
}

void endExport(const std::string& outcome) {
  UI_All::OpenOrClose_UI(UI_All::GeneralTip, false);
  UI_All::Tip(outcome);
}

}  // namespace

void Game_Save::fields(Fields& f) { f("Tip_obj", Tip_obj); }

void Game_Save::created() {
  other_Key = cipherKeys();
  Key = other_Key.at(0);
}

void Game_Save::destroyed() {
  OpenFileDlg.close();
  forgetRecord();
}

void Game_Save::frame() {
  if (std::exchange(IsRead, false) && mayRead()) {
    timeScale(1);
    Revision();
    ReadJson();
  }
  // The waiting line is on the screen before the export holds the frame up.
  if (SetSave && UI_fire::UI_open) {
    if (!UI_All::Panel_3Jqv_Tip_on) {
      UI_All::Tip("导出存档中，请稍候");
    } else if (UI_All::Panel_DepthMax > kDepthBelowTip) {
      SetSave = false;
      SaveJsonData();
    }
  }
  if (Tip_obj && !Tip_obj->text.empty() && hasPassed(Tip_timer, 2)) showStatus("");
  if (IsReadJsonData) {
    IsReading = true;
    showStatus(Yellow + "读取存档中……");
    if (hasPassed(IsReadJsonData_timer, 1)) ReadJsonData();
  }
  if (std::exchange(IsReadByTagPath, false)) OpenProject();
  if (std::exchange(IsReadCopyBuffer, false) && mayRead()) CopyBuffer_Read();
}

void Game_Save::lateFrame() {
  const platform::FileDialog::State dialog = OpenFileDlg.poll();
  if (dialog == platform::FileDialog::State::Chosen && mayRead()) Read_TagPath(OpenFileDlg.path());
  if (dialog == platform::FileDialog::State::Failed)
    UI_Start::Show_Tip(Red + "这台电脑上没有可用的文件对话框\n" + Grey + "请把存档放到默认路径，再点击搜索");

  const bool onTitle = sceneName() == "start";
  if (onTitle && UI_Start::Panel_Tip_on) return;  // its tip holds one text at a time
  if (const std::string notice = takeStoreNotice(); !notice.empty())
    onTitle ? UI_Start::Show_Tip(notice) : UI_All::Tip(notice);
}

void Game_Save::showStatus(const std::string& text) {
  Tip_timer = 0;
  if (!Tip_obj) return;
  Tip_obj->text = text;
  Tip_obj->object().activate(!text.empty());
}

std::string Game_Save::FilePath() { return platform::persistentFolder() + "/Gearfall_PlayerPrefs"; }
std::string Game_Save::JsonPath() { return FilePath() + "/Game_Save.json"; }

std::string Game_Save::Encrypt(const std::string& data) { return encodeBase64(encryptAes(data, Key).value_or("")); }

std::string Game_Save::Decrypt(const std::string& data) {
  constexpr std::string_view kByteOrderMark = "\xef\xbb\xbf";  // some editors put it before any text
  const std::string_view text =
      std::string_view(data).substr(data.starts_with(kByteOrderMark) ? kByteOrderMark.size() : 0);
  const std::optional<std::string> bytes = text.size() <= kLongestText ? decodeBase64(text) : std::nullopt;
  return bytes ? decryptAes(*bytes, Key).value_or("") : "";
}

void Game_Save::SaveJsonData() { SaveJson(Value::fromStores()); }

void Game_Save::SaveJson(const Value& Save_Value) {
  if (!mayUseFiles()) return endExport(Red + "无法导出，没有读写权限！");
  const std::string text = Encrypt(Save_Value.toJson());
  if (text.empty() || !platform::createFolder(FilePath()) || !platform::writeFile(JsonPath(), text))
    return endExport(join(Red, "导出存档失败，无法写入文件！\n", Grey, text::literal(JsonPath())));
  CopyBuffer_View(text);
  endExport(
      join(UI_All::Color_Green, "导出存档成功\n\n", whoAndHowLong(Save_Value), "\n", Grey, text::literal(JsonPath())));
  // Better heard now than on the day he needs it.
  if (const std::string flaw = Save_Value.flaw(); !flaw.empty())
    UI_All::Tip(join(Red, "存档中的 ", flaw, " 数据异常，这份导出将无法导入"));
}

void Game_Save::ReadJson() {
  forgetRecord();
  if (!mayUseFiles()) {
    UI_Start::Read_SaveTip = Red + "无法读取，没有读写权限！";
    return;
  }
  platform::createFolder(FilePath());  // for the player to put his file in
  if (platform::fileExists(JsonPath())) return Read_TagPath(JsonPath());
  UI_Start::Read_SaveTip = Red + "路径下没有找到[Game_Save.json]文件！";
}

void Game_Save::OpenProject() {
  if (platform::hasTouchScreen()) return UI_Start::Show_Tip(Red + "安卓端该功能暂未实现...");
  platform::createFolder(FilePath());
  OpenFileDlg.open(
      {.title = "选择文件", .folder = FilePath(), .filterName = "选择文件(*.json,*.txt)", .patterns = "*.json *.txt"});
}

void Game_Save::Read_TagPath(const std::string& path) {
  Read_Data(0, platform::readRegularFile(path, kLongestText).value_or(""));
}

void Game_Save::Read_Data(int KeyNum, const std::string& Data) {
  forgetRecord();
  for (; KeyNum < std::ssize(other_Key); ++KeyNum) {
    Key = other_Key[KeyNum];
    // The wrong key finds good padding now and then; it is the JSON that tells.
    if (std::optional<Value> record = Value::fromJson(Decrypt(Data))) return ReadJsonData_Check(std::move(*record));
  }
  UI_Start::Read_SaveTip = Red + kBadData;
  UI_Start::Show_Tip(UI_Start::Read_SaveTip);
}

void Game_Save::ReadJsonData_Check(Value record) {
  UI_Start::Panel_Read_CopyBuffer_on = false;
  UI_Start::Panel_Read_on = true;  // the answer and the confirm button are there, however the text came
  UI_Start::Read_SaveTip = objectionTo(record);
  if (!UI_Start::Read_SaveTip.empty()) return;
  UI_Start::Read_SaveTip = whoAndHowLong(record);
  UI_Start::IsCanRead = true;
  Read_Value = std::move(record);
}

void Game_Save::ReadJsonData() {
  const bool written = Read_Value && replaceSave([] {
                         Read_Value->writeToStores();
                         settleWhatIsNotCarried();
                         ShowItems();
                       });
  showStatus(written ? "成功读取\n\n" + whoAndHowLong(*Read_Value) : "");
  if (!written) UI_Start::Show_Tip(Red + "读取存档失败！无法写入本地存档\n" + Grey + "原有进度没有改变");
  forgetRecord();
  IsReading = IsReadJsonData = false;
  UI_Start::Read_SaveTip = Grey + "请点击搜索按钮";
}
