/*
 * Plays an effect by storing how each particle was born and working out its present state only
 * when painting. enabled() and play() set the starting time on a clock that advance() moves on;
 * advance() also drops the dead and bears new ones for the burst, the time passed and the way
 * travelled. paint() derives place, size, turn and colour from the age alone, so nothing is
 * updated for each particle in between. Local particles are kept in the object's own frame and
 * placed by its pose at painting.
 */
#include "engine/draw/particles.h"

#include "engine/draw/camera.h"
#include "engine/draw/painter.h"

namespace engine {

static const ComponentName name("particles", detail::creatable<Particles>());
static constexpr std::size_t kMostParticles = 2000;

void Particles::fields(Fields& f) {
  f("art", art);
  f("burst", burst);
  f("rate", rate);
  f("perUnit", perUnit);
  f("delay", delay);
  f("seconds", seconds);
  f("warm", warm);
  f("emitting", emitting);
  f("life", life);
  f("speed", speed);
  f("spread", spread);
  f("radius", radius);
  f("box", box);
  f("drag", drag);
  f("wind", wind);
  f("spin", spin);
  f("aligned", aligned);
  f("stretch", stretch);
  f("local", local);
  f("size", size);
  f("variety", variety);
  f("colour", colour);
  f("endColour", endColour);
  f("fadeIn", fadeIn);
  f("additive", additive);
}

void Particles::validate(Problems& problems) { Art::require(problems, art); }

void Particles::enabled() {
  Drawable::enabled();
  // Adding the serial separates effects whose generators are in the same state.
  dice_ = Dice(dice_.next() + serial());
  particles_.clear();
  playedAt_ = clock_;
  burstDue_ = fresh_ = true;
}

// Unlike enabled(), this keeps the living particles and does not ask for a warm start.
void Particles::play() {
  playedAt_ = clock_;
  emitting = burstDue_ = true;
}

void Particles::emit(int count) {
  for (int i = 0; i < count; ++i) bear(object().place(), 0);
}

void Particles::bear(Vec2 place, float age) {
  if (particles_.size() >= kMostParticles) return;
  const Pose pose = local ? Pose{} : Pose{place, object().angle(), object().scale()};
  const float scale = std::abs(pose.scale.y);
  Vec2 start{dice_.between(-box.x, box.x) / 2, dice_.between(-box.y, box.y) / 2};
  // The square root spreads births evenly over the area: a draw of 0.25 gives half the radius, and
  // that inner circle holds a quarter of the area.
  if (radius > 0) start += direction(dice_.between(0, 360)) * (radius * std::sqrt(dice_.between(0, 1)));
  const float course = pose.angle + dice_.between(-spread, spread) / 2;
  particles_.push_back({pose.place + rotated(scaled(start, pose.scale), pose.angle),
                        direction(course) * (dice_.between(speed.x, speed.y) * scale), clock_ - age,
                        dice_.between(life.x, life.y), scale * dice_.between(1 - variety, 1 + variety),
                        aligned ? course : dice_.between(0, 360), dice_.between(-spin, spin)});
}

void Particles::advance(float elapsed) {
  constexpr float kJump = 8;
  clock_ += elapsed;
  std::erase_if(particles_, [&](const Particle& particle) { return clock_ - particle.born >= particle.life; });

  const Vec2 place = object().place();
  // A jump of more than 8 units in one step counts as a move to another place, so `perUnit` leaves
  // no trail across it.
  const Vec2 from = fresh_ || distance(lastPlace_, place) > kJump ? place : lastPlace_;
  const float playing = clock_ - playedAt_ - delay;
  if (emitting && playing >= 0) {
    // Ages run from the longest life down to one interval: rate 10 and life 2 give 20 particles,
    // 2.0 to 0.1 seconds old.
    if (fresh_ && warm)
      for (int i = toInt(rate * life.y); i > 0; --i) bear(place, float(i) / rate);
    if (burstDue_) {
      particles_.reserve(clamp(burst, 0, int(kMostParticles)));
      emit(burst);
    }
    burstDue_ = false;
    if (seconds <= 0 || playing <= seconds) owed_ += rate * elapsed + perUnit * distance(from, place);
    // Spread over the way and the time of this frame, so that a fast rocket leaves no beads.
    const int due = toInt(owed_);
    // The fraction is carried over, so that a rate of 10 at 60 frames a second, a sixth of a
    // particle a frame, still adds up.
    owed_ -= float(due);
    for (int i = 1; i <= due; ++i) {
      const float share = float(i) / float(due);
      bear(mix(from, place, share), elapsed * (1 - share));
    }
  }
  // Followed even while nothing is emitted, so the way travelled meanwhile is not owed later.
  lastPlace_ = place;
  fresh_ = false;
}

void Particles::paint(Painter& painter) {
  if (art.empty() || painter.camera().smallest > 0) return;
  Art& picture = Art::named(art);
  const float proportion = stretch * picture.size().y / picture.size().x;
  const Pose pose = local ? object().drawnPose() : Pose{};
  const Color last = endColour.a < 0 ? colour.withAlpha(0) : endColour;
  for (const Particle& particle : particles_) {
    const float age = clock_ - particle.born, share = age / particle.life;
    // Written this way round to catch also the NaN of 0 / 0, from a life of zero.
    if (!(share < 1)) continue;
    // The speed decays exponentially, and this is its sum over the age: with drag 2, one second
    // carries as far as 0.43 seconds of free flight, and no age exceeds 0.5.
    const float flown = drag > 0 ? (1 - std::exp(-drag * age)) / drag : age;
    Vec2 place = particle.origin + particle.velocity * flown;
    if (local) place = pose.place + rotated(scaled(place, pose.scale), pose.angle);
    place += wind * age;
    const float width = mix(size.x, size.y, share) * particle.scale * std::abs(pose.scale.y);
    if (!painter.sees(place, width * (1 + proportion) / 2)) continue;

    float angle = pose.angle + particle.angle + particle.spin * age;
    if (aligned && !local && wind != Vec2{}) angle = heading({}, particle.velocity + wind, angle);
    Color shown = mix(colour, last, share);
    // With `fadeIn` 0 the test fails for each share from 0 up, so there is no division by zero.
    if (share < fadeIn) shown.a *= share / fadeIn;
    painter.picture(picture, Frame::of(place, {width, width * proportion}, angle), shown, additive);
  }
}

}  // namespace engine
