#pragma once
// The sound device. Without one the voices keep their time all the same, and nothing is computed.
#include <span>

namespace engine::audio {

void open();
void close();
void advance();  // once a frame: voices follow their sources, grow older and end

// In place of a device, for tests: clips are computed on the spot, and the caller asks for the mix.
void listenWithoutDevice();
void mixInto(std::span<float> stereo);

}  // namespace engine::audio
