#pragma once
// The engine's own side of bodies and contacts. Box2D keeps solid things apart; who touches whom is found here.
#include <functional>

#include "engine/grid.h"
#include "engine/physics.h"

class b2Fixture;
class b2World;

namespace engine {

class Physics {
 public:
  static Physics& get() {
    static Physics& physics = *new Physics;
    return physics;
  }

  // A running collider as it stands in the world. It is loose while it moves, and only loose ones look around;
  // after a while at rest it settles into a grid that is rarely rebuilt.
  struct Proxy {
    Box box;
    Vec2 sweep;            // its way in this step, when that is long enough to skip something
    std::uint32_t id = 0;  // rises with every activation; 0: the slot is free
    int layer = 0;
    Object* root = nullptr;  // the object of its body, or its own
    bool trigger = false, hears = false, parked = false, loose = false;
    bool stale = false;  // it has moved
    bool renew = false;  // its shape, body or layer has changed
    bool inLooseList = false, solidDue = false;
    std::vector<Piece> pieces;

    Collider* collider = nullptr;
    Body* body = nullptr;
    int next = -1;  // on the same object
    std::uint64_t lastMoved = 0;
    std::vector<std::array<int, 3>> triangles;
    std::vector<b2Fixture*> fixtures;
    Pose solidPose;  // as its body saw it when the fixtures were made
  };

  // What objects and components report.
  void add(Body&);
  void remove(Body&);
  void add(Collider&);
  void remove(Collider&);
  void moved(const Object&);
  void renew(const Collider&);
  void renew(const Object&);
  void renewBelow(const Object&);

  bool meet(int a, int b) const { return meets_[a] >> b & 1; }
  void meet(int a, int b, bool on);
  void resetLayers();

  // A step.
  void move();
  void contacts();
  void greet(Component&);
  void endContactsOfLeaving();

  // Queries.
  static void shapeOf(const Collider&, const std::vector<std::array<int, 3>>& triangles, std::vector<Piece>&);
  const std::vector<Piece>& piecesOf(const Collider&);
  std::vector<const Proxy*> near(const Box&, const Query&);  // in the order of their activation
  const Proxy& proxy(int slot) const { return proxies_[slot]; }

 private:
  struct Found {
    std::uint64_t key;  // the two ids, the older first
    int slots[2];
    float share;  // of the step, when they met
  };
  struct Side {
    Ref<Collider> collider;
    Ref<Object> root;
    bool told = false;  // it has heard the begin, and is owed the end
  };
  struct Pair {
    Found found;
    Side sides[2];
  };

  Physics();
  void markStale(int slot);
  void refresh();
  void refresh(int slot);
  void settle();

  static Pose relativePose(const Proxy&);
  void makeSolid(int slot);
  void dropSolid(Proxy&);
  void moveFreely(Body&);
  void toSolver(Body&);
  void fromSolver(Body&);

  void findContacts();
  void test(int a, int b);
  bool isCurrent(const Found&) const;
  void tell(Pair&, Type::Callback);
  static void tell(Object&, const Contact&, Type::Callback);

  b2World* solver_;
  std::array<std::uint32_t, 32> meets_;
  std::vector<Body*> bodies_;
  std::vector<Proxy> proxies_;
  std::vector<int> free_, stale_, loose_, solidDue_;
  Grid still_, moving_;
  std::uint32_t nextId_ = 1;
  std::uint64_t pass_ = 0;
  std::uint64_t newestTouched_ = 0;  // no object made after this one has had a contact
  std::vector<Found> found_;
  std::vector<Pair> touching_, before_, ended_;
  std::vector<std::size_t> begun_, stayed_;  // in `touching_`
};

}  // namespace engine
