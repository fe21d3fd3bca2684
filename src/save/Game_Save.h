#pragma once

#include <array>
#include <optional>
#include <string>
#include <vector>

#include "engine/engine.h"

class Value;
namespace engine::ui {
class Label;
}

// Takes the whole progress out of the stores, in the world, and into them, on the title. It also tells the player what
// the live save has to say.
class Game_Save : public Component {
 public:
  static inline bool IsReading = false;  // an import is under way

  // Requests.
  static inline bool SetSave = false;           // export
  static inline bool IsRead = false;            // look for the export file
  static inline bool IsReadByTagPath = false;   // let the player choose a file
  static inline bool IsReadCopyBuffer = false;  // check the pasted pages
  static inline bool IsReadJsonData = false;    // take over what was found

  // The cipher. It keeps idle eyes out and proves nothing: every imported text is a stranger's.
  static inline std::vector<std::string> other_Key;  // the two of the settings
  static inline std::string Key;                     // the one last tried
  static std::string Encrypt(const std::string& data);
  static std::string Decrypt(const std::string& data);  // empty when `Key` does not open it

  static std::string FilePath();  // the export's folder
  static std::string JsonPath();  // and its file

  static void SaveJsonData();  // exports
  // Checks an exported text, with this key and the later ones. The title's confirm button is armed if it passes.
  static void Read_Data(int KeyNum, const std::string& Data);
  void ReadJsonData();  // writes the record that has passed

  // Game_Save_Pages.cpp: the text in pages, for the clipboard.
  static inline std::vector<std::string> CopyBuffer_all;  // of the last export
  static inline int CopyBuffer_Length = 0, CopyBuffer_Max = 0, CopyBuffer_Now = 0;
  static constexpr int CopyBufferInput_Max = 100;
  static inline std::array<std::optional<std::string>, CopyBufferInput_Max> CopyBufferInput_all;  // as pasted
  static inline int CopyBufferInput_Now = 0, CopyBufferInput_Length = 0;
  static void CopyBuffer_View(const std::string& Data);
  static void CopyBuffer_Input(const std::string& text);
  static void CopyBuffer_Read();
  static std::string pageHeader();  // of the exported page that is shown
  static std::string pastedStatus();
  static std::string preview(const std::string& page);

  // Game_Save_Revision.cpp
  static void Revision();   // moves what older versions stored to the keys of today
  static void ShowItems();  // lists all that is held in the bag

  Ref<ui::Label> Tip_obj;  // the title's; its object is hidden while it says nothing

  void fields(Fields& f) override;
  void created() override;
  void frame() override;
  void lateFrame() override;
  void destroyed() override;

 private:
  static void SaveJson(const Value& Save_Value);
  static void ReadJson();
  static void ReadJsonData_Check(Value record);
  static void OpenProject();
  static void Read_TagPath(const std::string& path);
  void showStatus(const std::string& text);

  float Tip_timer = 0;
  float IsReadJsonData_timer = 0;
};
