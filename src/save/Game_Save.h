#pragma once

#include <string>
#include <vector>

#include "engine/engine.h"

// Exports and imports the save. Neither is offered yet: it says so to whoever asks, and touches no store.
class Game_Save : public Component {
 public:
  static inline bool IsReading = false;  // an import is under way

  // Requests.
  static inline bool SetSave = false;           // export
  static inline bool IsRead = false;            // look for the export file
  static inline bool IsReadByTagPath = false;   // let the player choose a file
  static inline bool IsReadCopyBuffer = false;  // check the pasted pages
  static inline bool IsReadJsonData = false;    // take over what was found

  // The pages of a save that comes through the clipboard.
  static inline std::vector<std::string> CopyBufferInput_all;
  static inline int CopyBufferInput_Now = 0, CopyBufferInput_Max = 0;
  static void CopyBuffer_Input(const std::string& page);

  void lateFrame() override;
};
