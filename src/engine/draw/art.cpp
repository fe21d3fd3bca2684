/*
 * Turns SVG files and a few built-in shapes into textures, with one Art per name that is never
 * destroyed. `region`, `shadow` and `repeating` return what is there and call `obtain` for what is
 * not, which makes the image at once or queues an Order. `catchUp` gives queued orders to one
 * worker at a time and takes over a share of the finished images itself; `prepareFor` empties the
 * queue with several threads. Rasterising reads only members that the constructor set, so it can
 * run elsewhere while the calling thread changes the rest. Rasters and shadows lapse with the
 * atlas generation, repeating textures with `releaseAll`.
 */
#include "engine/draw/art.h"

#include <SDL_image.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cstdio>
#include <deque>
#include <map>
#include <memory>
#include <optional>
#include <thread>
#include <unordered_map>

#include "engine/data.h"
#include "engine/draw/livery.h"
#include "engine/platform.h"
#include "engine/texts.h"
#include "engine/world.h"

namespace engine {
namespace {

constexpr const char* kPlaceholder =
    R"(<svg viewBox="0 0 64 64"><path d="M0 0H64V64H0z" fill="#f0f"/><path d="M0 0H32V64H64V32H0z" fill="#606"/></svg>)";

// 72 * 1.5 / 128 is about 0.84, so `prepareRepeating` picks the single fineness at a window factor
// of 1 and the double one at 2, where 1.69 exceeds the limit of 1.3.
constexpr float kUsualScale = 72 * kUnitsPerArtPixel;  // of the world, in a window of the logical size
float windowFactor = 1;

// `make` may run on another thread; `use` writes textures and runs on the thread that called
// `catchUp` or `prepareFor`. Until `make` has run, `image` is empty and `pixels` gives 0.
struct Order {
  std::function<gpu::Image()> make;
  std::function<void(const gpu::Image&)> use;
  std::optional<gpu::Image> image;
  int clearing;  // it counts until the next one

  int pixels() const { return image ? image->width * image->height : 0; }
};

constexpr int kPixelsTakenOver = 500'000;  // in a frame
constexpr int kPixelsAhead = 2'000'000;    // made before they are taken over
constexpr std::size_t kBatch = 50;
bool spreading = false, hurried = false, preparing = false;
int standInsSoFar = 0;
// Atomic because the worker of `catchUp` compares it while `releaseAll` may be raising it.
std::atomic<int> clearings = 0;
std::deque<Order> ordered, finished;
std::future<std::deque<Order>> inWork;

// Stands in for a picture that is on its way.
gpu::Texture blankTexture = 0;
const Art::Shadow& blank() {
  static Art::Shadow nothing;
  // `releaseAll` lets this texture go and zeroes it, so it is made again on demand and the static
  // is rewritten on every call.
  if (!blankTexture) blankTexture = gpu::repeatingTexture(gpu::Image(1, 1));
  return nothing = {{blankTexture, {0, 0}, {1, 1}}, {1, 1}};
}

constexpr int kShadowMargin = 3;

float smooth(float share) {
  share = clamp(share, 0, 1);
  return share * share * (3 - 2 * share);
}

// The built-in pictures: how opaque they are at a place between (-1, -1) and (1, 1), y up.
const std::map<std::string, float (*)(Vec2, float)> kShapes = {
    {"soft", [](Vec2 p, float) { return smooth(1 - length(p)); }},
    {"disc", [](Vec2 p, float pixel) { return (1 - length(p)) / pixel; }},
    {"ring", [](Vec2 p, float pixel) { return (0.04f - std::abs(0.955f - length(p))) / pixel + 0.5f; }},
    {"square", [](Vec2, float) { return 1.f; }},
    {"band", [](Vec2 p, float pixel) { return (1 - std::abs(p.y)) / pixel - 0.3f; }},
    {"beam", [](Vec2 p, float) { return 0.55f * smooth(1 - std::abs(p.y)) + 0.6f * smooth(1.4f - 4 * std::abs(p.y)); }},
    {"pool", [](Vec2 p, float) { return smooth(1.6f * (1 - length(p))); }},
    {"cone",
     [](Vec2 p, float) {
       // From 0 at the tip, at the bottom edge, to 1 at the top. The factors below narrow the cone
       // towards the tip, fade it in over the first twelfth and let it run out with distance.
       const float ahead = (p.y + 1) / 2;
       return smooth(2.2f - 2.2f * std::abs(p.x) / (0.1f + ahead)) * smooth(ahead * 12) *
              smooth(2 - 2 * length({p.x / 2, ahead}));
     }},
};

// Searched once, at the first call. It is a multimap so that two files of one name both stay and
// `pictureCheck` can report them.
const std::multimap<std::string, std::string>& files() {
  static const auto found = [] {
    std::multimap<std::string, std::string> all;
    const std::string folder = dataFolder() + "/art";
    for (const std::string& path : platform::filesBelow(folder, ".svg")) {
      // Without a folder `rfind` gives npos, and npos + 1 is 0, so "hull_2.svg" and
      // "ships/hull_2.svg" both become "hull_2".
      const std::size_t name = path.rfind('/') + 1;
      all.emplace(path.substr(name, path.rfind('.') - name), join(folder, '/', path));
    }
    return all;
  }();
  return found;
}

// Of "hull_2+Blue".
std::string fileOf(const std::string& name) { return name.substr(0, name.find('+')); }
const Livery* liveryOf(const std::string& name) {
  const std::size_t plus = name.find('+');
  return plus == name.npos ? nullptr : Livery::named(name.substr(plus + 1));
}

// Nothing when the file does not say.
Vec2 canvasOf(const std::string& svg) {
  Vec2 size;
  const std::size_t box = svg.find("viewBox=");
  // The 8 characters of "viewBox=" are skipped, then the quote and the two numbers of the origin;
  // only the last two are stored and counted, hence the 2. The numbers must be parted by spaces:
  // with commas the scan stops early and the file counts as having no canvas.
  if (box == std::string::npos || std::sscanf(&svg[box + 8], "%*c%*f %*f %f %f", &size.x, &size.y) != 2) return {};
  return size.x > 0 && size.y > 0 ? size : Vec2{};
}

// Never destroyed, and the pointers keep each Art at its address when the table grows: queued
// orders hold `this` and references to its flags.
std::unordered_map<std::string, std::unique_ptr<Art>>& library() {
  static auto& all = *new std::unordered_map<std::string, std::unique_ptr<Art>>;
  return all;
}

// One pass of a [1 2 1] filter over the alpha.
void soften(gpu::Image& image, int dx, int dy) {
  // Reads from a copy, or pixels already filtered would feed into their neighbours. Alphas of 0,
  // 255, 255 in a row give the middle one (0 + 510 + 255) / 4 = 191. The outermost pixels stay as
  // they are.
  const gpu::Image before = image;
  for (int y = 1; y < image.height - 1; ++y)
    for (int x = 1; x < image.width - 1; ++x)
      image.at(x, y)[3] =
          std::uint8_t((before.at(x - dx, y - dy)[3] + 2 * before.at(x, y)[3] + before.at(x + dx, y + dy)[3]) / 4);
}

const DataCheck pictureCheck("art", [](Problems& problems) {
  for (const auto& [name, path] : files()) {
    // Pictures are looked up by bare name and shapes are tried first, so a second file or one
    // named like a shape could not be reached reliably.
    problems.require(files().count(name) == 1 && !kShapes.contains(name), path + " shares its name");
    const std::string fault = Art::faultIn(platform::readFile(path).value_or(""));
    problems.require(fault.empty(), join(path, ' ', fault));
  }
});

}  // namespace

Art::Art(const std::string& name) : name_(name) {
  // A shape returns before any livery is looked up and keeps the default canvas of 128 by 128.
  if (const auto shape = kShapes.find(name); shape != kShapes.end()) {
    shape_ = shape->second;
    return;
  }
  if (const auto file = files().find(fileOf(name)); file != files().end()) file_ = &file->second;
  livery_ = liveryOf(name);
  size_ = canvasOf(readSvg());
  if (size_.x > 0) return;
  warnOnce("the picture \"" + name + "\" is missing or unreadable");
  file_ = nullptr;
  size_ = canvasOf(kPlaceholder);
}

// Not kept: a picture is rasterised once or twice while it is in use, and there are thousands.
std::string Art::readSvg() const { return file_ ? platform::readFile(*file_).value_or("") : kPlaceholder; }

Art& Art::named(const std::string& name) {
  std::unique_ptr<Art>& art = library()[name];
  if (!art) art.reset(new Art(name));
  return *art;
}

bool Art::exists(const std::string& name) {
  // With a known livery only the part before the plus must be a file; with an unknown one the
  // whole name must be, so a misspelt livery is reported.
  return kShapes.contains(name) || files().contains(liveryOf(name) ? fileOf(name) : name);
}

void Art::require(Problems& problems, const std::string& name) {
  problems.require(name.empty() || exists(name), "there is no picture \"" + name + "\"");
}

std::string Art::faultIn(const std::string& svg) {
  if (canvasOf(svg).x <= 0) return "has no viewBox";
  Color ignored;
  // Eight digits put the closing quote ten characters after the opening one, as in "#RRGGBBAA";
  // "#f0f" closes after five and passes.
  for (std::size_t at = 0; (at = svg.find("\"#", at)) != svg.npos; at += 2)
    if (svg.find('"', at + 2) == at + 10 && Color::parse(std::string_view(svg).substr(at + 2, 8), ignored))
      return "has a colour of eight digits, which is drawn opaque: write fill-opacity or stroke-opacity";
  return "";
}

// Rasters and shadows need no release here, since `atlas::clear` changes the generation and
// `dropIfStale` then drops them. The order flags must be reset along with the queues: `obtain`
// would otherwise take the discarded orders for pending and never order those pictures again.
// Orders still with the worker are recognised by the raised `clearings`.
void Art::releaseAll() {
  for (auto& [name, art] : library()) {
    if (art->repeating_) gpu::release(art->repeating_);
    art->repeating_ = 0;
    art->rasterOrdered_ = art->shadowOrdered_ = art->repeatingOrdered_ = false;
    if (art->prepared_.valid()) art->prepared_.wait();
  }
  ++clearings;
  ordered.clear();
  finished.clear();
  if (blankTexture) gpu::release(std::exchange(blankTexture, 0));
  atlas::clear();
}

void Art::forgetPrepared() {
  // Letting go of a future from `std::async` waits for its task, so this can block while a picture
  // is still being rasterised.
  for (auto& [name, art] : library()) art->prepared_ = {};
}

void Art::spreadWork(bool on) { spreading = on; }
int Art::standIns() { return standInsSoFar; }
Art::Hurry::Hurry() { hurried = spreading; }
Art::Hurry::~Hurry() { hurried = false; }

void Art::obtain(bool& onItsWay, std::function<gpu::Image()> make, std::function<void(const gpu::Image&)> use) {
  if (!hurried && !preparing) return use(make());
  ++standInsSoFar;
  if (std::exchange(onItsWay, true)) return;
  ordered.push_back({std::move(make),
                     [this, &onItsWay, use](const gpu::Image& image) {
                       onItsWay = false;
                       // The atlas may have been emptied since the order was placed. Without this
                       // the new region would join void ones, and the next lookup would drop them
                       // all together.
                       dropIfStale();
                       use(image);
                     },
                     {},
                     clearings});
}

// Between two frames the driver need not finish any drawing before it can write to a texture.
void Art::catchUp() {
  // Asks without waiting. `get` then leaves `inWork` invalid, which is what allows the next batch
  // to start below.
  if (inWork.valid() && inWork.wait_for(std::chrono::seconds(0)) == std::future_status::ready) {
    std::deque<Order> left;
    for (Order& order : inWork.get())
      if (order.clearing == clearings) (order.image ? finished : left).push_back(std::move(order));
    // Orders that the worker did not reach go back to the front, so they keep their turn. Those
    // from before a clearing were dropped above.
    ordered.insert(ordered.begin(), std::move_iterator(left.begin()), std::move_iterator(left.end()));
  }
  int waiting = 0;
  for (const Order& order : finished) waiting += order.pixels();
  if (!inWork.valid() && !ordered.empty() && waiting < kPixelsAhead) {
    const auto end = ordered.begin() + std::ptrdiff_t(std::min(ordered.size(), kBatch));
    std::deque<Order> batch(std::move_iterator(ordered.begin()), std::move_iterator(end));
    ordered.erase(ordered.begin(), end);
    inWork = std::async(std::launch::async, [batch = std::move(batch)]() mutable {
      int made = 0;
      for (Order& order : batch) {
        // Two images of 1000 by 1000 end a batch; the rest come back without an image.
        if (made >= kPixelsAhead) break;
        if (order.clearing == clearings) order.image = order.make();
        made += order.pixels();
      }
      return std::move(batch);
    });
  }
  // The limit is tested before each image, so even a huge one gets its turn. Images of 400 by 400
  // have 160,000 pixels: after three the sum is 480,000, so a fourth is still taken.
  for (int pixels = 0; !finished.empty() && pixels < kPixelsTakenOver; finished.pop_front()) {
    const Order& order = finished.front();
    order.use(*order.image);
    pixels += order.pixels();
  }
}

// During the first run `obtain` only queues, so `paint` must ask for the same pictures that the
// later frame needs. A picture already with the worker of `catchUp` is not queued again and still
// arrives through there.
void Art::prepareFor(const std::function<void()>& paint) {
  gpu::blind(preparing = true);
  paint();
  gpu::blind(preparing = false);

  std::deque<Order> batch = std::exchange(ordered, {});
  std::atomic<std::size_t> next = 0;
  const auto work = [&] {
    // `next++` gives each index to one helper alone, so no two write the same order and the batch
    // needs no lock.
    for (std::size_t mine; (mine = next++) < batch.size();) batch[mine].image = batch[mine].make();
  };
  std::vector<std::future<void>> helpers(std::min<std::size_t>(std::thread::hardware_concurrency(), batch.size()));
  for (std::future<void>& helper : helpers) helper = std::async(std::launch::async, work);
  for (std::future<void>& helper : helpers) helper.wait();
  for (const Order& order : batch) order.use(*order.image);
}

void Art::windowScale(float scale) { windowFactor = std::max(1.f, scale); }

gpu::Image Art::rasterise(float scale) const {
  const std::string svg = shape_ ? "" : readSvg();
  if (!livery_) return rasterise(scale, svg);
  // The livery gets the untouched SVG and rasterises what it has painted through this callback, at
  // the same scale.
  return livery_->cover(svg, scale, [&](const std::string& painted) { return rasterise(scale, painted); });
}

gpu::Image Art::rasterise(float scale, const std::string& svg) const {
  const int width = std::max(1, toInt(std::round(size_.x * scale)));
  const int height = std::max(1, toInt(std::round(size_.y * scale)));
  gpu::Image image(width, height);
  if (shape_) {
    const float pixel = 2 / float(width);
    for (int y = 0; y < height; ++y)
      for (int x = 0; x < width; ++x) {
        // Sampled at the pixel's centre: in an image 4 wide, `pixel` is 0.5 and the first centre
        // lies at (-0.75, 0.75).
        const float alpha = shape_({(float(x) + 0.5f) * pixel - 1, 1 - (float(y) + 0.5f) * pixel}, pixel);
        // All four channels get the alpha, which is white with premultiplied alpha. The clamp
        // matters, as several shapes return values far outside 0 to 1.
        std::fill_n(image.at(x, y), 4, std::uint8_t(clamp(alpha, 0, 1) * 255 + 0.5f));
      }
    return image;
  }

  // The loader keeps the proportions; asking by the side that rounding enlarged more fills the whole image.
  const bool byWidth = float(width) / size_.x >= float(height) / size_.y;
  SDL_RWops* source = SDL_RWFromConstMem(svg.data(), int(svg.size()));
  SDL_Surface* surface = IMG_LoadSizedSVG_RW(source, byWidth ? width : 0, byWidth ? 0 : height);
  SDL_RWclose(source);
  if (!surface) {
    std::fprintf(stderr, "the picture \"%s\" is unreadable: %s\n", name_.c_str(), IMG_GetError());
    // A shape needs no SVG, so this cannot fail in turn. It gives a white square of 13 by 13
    // pixels.
    return Art("square").rasterise(0.1f);
  }
  for (int y = 0; y < std::min(height, surface->h); ++y) {
    const auto* from = static_cast<const std::uint8_t*>(surface->pixels) + y * surface->pitch;
    std::uint8_t* to = image.at(0, y);
    for (int x = 0; x < std::min(width, surface->w); ++x, from += 4, to += 4) {
      // The loader's colours are not multiplied by alpha, while the shapes above are, so it is
      // done here: 255 at alpha 128 becomes 128.
      for (int channel = 0; channel < 3; ++channel) to[channel] = std::uint8_t((from[channel] * from[3] + 127) / 255);
      to[3] = from[3];
    }
  }
  SDL_FreeSurface(surface);
  return image;
}

void Art::dropIfStale() {
  if (generation_ == atlas::generation()) return;
  generation_ = atlas::generation();
  rasters_.clear();
  shadow_ = {};
}

const atlas::Region& Art::region(float scale) {
  dropIfStale();
  const float longest = std::max(size_.x, size_.y);
  const float finest = std::min(3 * windowFactor, atlas::kLargestSide / longest);
  // At least 8 pixels along the longer side, at most three per logical pixel and never more than
  // the atlas takes. A canvas of 128 in a window factor of 1 is held between 0.0625 and 3.
  scale = scale > 8 / longest ? std::min(scale, finest) : 8 / longest;

  // Filtering shrinks to a half without flicker, so something that grows needs only a few rasters.
  const auto fineEnough = [this](float wanted) {
    // The list runs from coarse to fine, so the first match is the coarsest that will do. The 3
    // percent of tolerance spare a new raster for a tiny growth.
    return std::ranges::find_if(rasters_, [&](const Raster& raster) { return raster.scale >= wanted * 0.97f; });
  };
  auto raster = fineEnough(scale);
  if (raster != rasters_.end() && raster->scale <= scale * 2) return raster->region;

  // Rounds up to a power of the square root of 2, so a slow zoom makes few rasters: 0.5 stays 0.5
  // and 0.6 becomes 0.71.
  scale = std::min(finest, std::exp2(std::ceil(2 * std::log2(scale * 0.98f)) / 2));
  obtain(
      rasterOrdered_, [=, this] { return rasterise(scale); },
      [=, this](const gpu::Image& image) {
        rasters_.insert(fineEnough(scale), {scale, atlas::add(image)});
      });
  // Searched again because the insertion voids the earlier iterator. If the order is still
  // pending, a raster that is too fine serves, else the finest one there is, else the blank. The
  // reference points into `rasters_` and lasts only until that changes.
  raster = fineEnough(scale);
  return raster != rasters_.end() ? raster->region : rasters_.empty() ? blank().region : rasters_.back().region;
}

float Art::repeatingScaleFor(float scale) const {
  return std::min(scale > 1.3f ? 2.f : 1.f, atlas::kLargestSide / std::max(size_.x, size_.y));
}

void Art::prepareRepeating() {
  // `repeatingScale_` is overwritten below, so this must not run while a texture or an order
  // relies on it.
  if (repeating_ || prepared_.valid() || repeatingOrdered_) return;
  repeatingScale_ = repeatingScaleFor(windowFactor * kUsualScale);
  prepared_ = std::async(std::launch::async, [this, scale = repeatingScale_] { return rasterise(scale); });
}

gpu::Texture Art::repeating(float scale) {
  const auto useAt = [this](float fineness) {
    return [this, fineness](const gpu::Image& image) {
      if (repeating_) gpu::release(repeating_);
      repeating_ = gpu::repeatingTexture(image);
      repeatingScale_ = fineness;
    };
  };
  // Sharing empties `prepared_`, so it is done only when `obtain` will accept the order. The
  // shared future can be copied, as std::function demands. Outside a Hurry, `get` waits for the
  // thread to finish.
  if (prepared_.valid() && !repeatingOrdered_)
    obtain(
        repeatingOrdered_, [made = prepared_.share()] { return made.get(); }, useAt(repeatingScale_));
  // Prepared at 1 but seen at 1.5, the picture is rasterised again at 2. A finer texture is never
  // exchanged for a coarser one.
  if (const float wanted = repeatingScaleFor(scale); !repeating_ || repeatingScale_ < wanted)
    obtain(
        repeatingOrdered_, [=, this] { return rasterise(wanted); }, useAt(wanted));
  return repeating_ ? repeating_ : blank().region.texture;
}

gpu::Image Art::rasteriseShadow() const {
  // Aims at 40 pixels for the longer side: a canvas of 128 gets a scale of 0.3125, and with its
  // margins the image is 46 wide.
  const gpu::Image shape = rasterise(clamp(40 / std::max(size_.x, size_.y), 0.2f, 0.5f));
  gpu::Image image(shape.width + 2 * kShadowMargin, shape.height + 2 * kShadowMargin);
  for (int y = 0; y < shape.height; ++y)
    for (int x = 0; x < shape.width; ++x) image.at(x + kShadowMargin, y + kShadowMargin)[3] = shape.at(x, y)[3];
  soften(image, 1, 0);
  soften(image, 0, 1);
  return image;
}

const Art::Shadow& Art::shadow() {
  dropIfStale();
  if (shadow_.region.texture) return shadow_;
  obtain(
      shadowOrdered_, [this] { return rasteriseShadow(); },
      [this](const gpu::Image& image) {
        // Undoes the margin: 46 / 40 = 1.15, so the shadow must be drawn that much larger than the
        // picture to line up with it.
        const auto growth = [](int side) { return float(side) / float(side - 2 * kShadowMargin); };
        shadow_ = {atlas::add(image), {growth(image.width), growth(image.height)}};
      });
  return shadow_.region.texture ? shadow_ : blank();
}

}  // namespace engine
