// Areas on the map: what meets, what lies in a circle, what a ray meets.
#include <gmock/gmock.h>

#include "engine/camera.h"
#include "engine/collider.h"
#include "engine/loop.h"
#include "engine/meshRenderer.h"
#include "engine/scene.h"
#include "engine/time.h"

using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

// Puts circles, boxes and polygons into the scene and checks them in two ways. Either frames run
// and a ContactWitness notes in calls what it meets and leaves, or a test asks directly with
// touches, within and at. Contacts are told while a frame runs, so those tests move or change
// objects first and then call step. The witness hands on to inEnter, through which a test can act
// in the middle of the telling.
static std::vector<std::string> calls;
static std::function<void(SceneObject&)> inEnter;

class ContactWitness : public Component {
 public:
  void OnTriggerEnter(SceneObject& other) override {
    calls.push_back("enter " + other.name);
    // The note comes first, so it is in the list even if the handler destroys both partners.
    if (inEnter) inEnter(other);
  }
  void OnTriggerStay(SceneObject&) override { ++stays; }
  void OnTriggerExit(SceneObject& other) override { calls.push_back("exit " + other.name); }
  int stays = 0;
  static void members(Class&);
};
MEMBERS(ContactWitness, Component)

struct ColliderTest : testing::Test {
  static SceneObject& circle(const std::string& name, Vec2 at, float radius = 1) {
    SceneObject& made = Scene::root().addChild(name);
    made.setPosition(at);
    made.add<CircleCollider>().radius = radius;
    return made;
  }
  static SceneObject& polygon(const std::string& name, Vec2 at, std::vector<Vec2> points) {
    SceneObject& made = Scene::root().addChild(name);
    made.setPosition(at);
    made.add<PolygonCollider>().points = std::move(points);
    return made;
  }
  static std::vector<std::string> names(const std::vector<Ref<Collider>>& colliders) {
    std::vector<std::string> names;
    for (const auto& collider : colliders) names.push_back(collider->object().name);
    return names;
  }
  static void step(int count = 1) {
    // Each frame lasts a thousandth longer than a physics step, so rounding can't leave it short
    // of one; over a few frames the surplus stays far below another step.
    for (int i = 0; i < count; ++i) Loop::frame(Time::physicsStep * 1.001f);
  }
};

// Two hollows that face each other: their rectangles overlap, they don't.
const std::vector<Vec2> hook{{0, 0}, {4, 0}, {4, 1}, {1, 1}, {1, 4}, {0, 4}};

TEST_F(ColliderTest, ContactsBeginStayAndEndAsTheTransformsMove) {
  SceneObject& probe = circle("probe", {-5, 0});
  auto& witness = probe.add<ContactWitness>();
  circle("house", {0, 0});
  step();
  EXPECT_THAT(calls, IsEmpty());
  // The radii add up to 2: at a distance of 5 nothing meets, at 1.5 the circles overlap.
  probe.setPosition({-1.5f, 0});
  step(3);
  EXPECT_THAT(calls, ElementsAre("enter house"));
  // Of three steps the first gives the enter and the other two a stay each.
  EXPECT_EQ(witness.stays, 2);
  probe.setPosition({-5, 0});
  // The second step shows that an exit is told once.
  step(2);
  EXPECT_THAT(calls, ElementsAre("enter house", "exit house"));
}

TEST_F(ColliderTest, APartnerThatIsHiddenDestroyedOrSwitchedOffGivesAnExit) {
  circle("probe", {0, 0}).add<ContactWitness>();
  SceneObject& hidden = circle("hidden", {0, 0});
  SceneObject& destroyed = circle("destroyed", {0, 0});
  SceneObject& disabled = circle("disabled", {0, 0});
  SceneObject& halfOff = circle("half off", {0, 0});
  // The box still meets the probe after the circle is switched off, so this partner gives no exit:
  // a contact belongs to the object, not to one collider.
  halfOff.add<BoxCollider>().size = {1, 1};
  step();
  calls.clear();
  hidden.setActive(false);
  destroyed.destroy();
  disabled.get<Collider>()->setEnabled(false);
  halfOff.get<CircleCollider>()->setEnabled(false);
  step(2);
  EXPECT_THAT(calls, ElementsAre("exit hidden", "exit destroyed", "exit disabled"));
}

TEST_F(ColliderTest, AHandlerMayDestroyWhatItMeets) {
  SceneObject& probe = circle("probe", {0, 0});
  probe.add<ContactWitness>();
  circle("first", {0, 0});
  circle("second", {0, 0});
  // This destroys the probe itself and "second" while contacts are being told, so no further enter
  // may follow.
  inEnter = [](SceneObject&) { Scene::root().destroyChildren(); };
  step(2);
  EXPECT_THAT(calls, ElementsAre("enter first"));
}

TEST_F(ColliderTest, ShapesMeetWhereTheyAreNotWhereTheirRectanglesAre) {
  SceneObject& left = polygon("left", {0, 0}, hook);
  // Turned by 180 degrees the right hook covers 1.5 to 5.5 both ways, but its arms lie beyond 4.5,
  // while those of the left one end at 4 and are 1 thick.
  SceneObject& right = polygon("right", {5.5f, 5.5f}, hook);
  right.turn(180);
  auto meet = [&] { return left.get<Collider>()->touches(*right.get<Collider>()); };
  EXPECT_FALSE(meet());
  right.setPosition({4.5f, 3.5f});
  EXPECT_TRUE(meet());
  // It lies wholly within the hook and crosses no edge, so comparing edges alone would miss it.
  SceneObject& inside = circle("inside", {0.5f, 0.5f}, 0.1f);
  EXPECT_TRUE(inside.get<Collider>()->touches(*left.get<Collider>()));
  inside.setPosition({2, 2});
  EXPECT_FALSE(inside.get<Collider>()->touches(*left.get<Collider>()));
  // From the hollow at (2, 2) both arms are 1 away; the radius grows from 0.1 to 1.1.
  inside.setScale(11);
  EXPECT_TRUE(inside.get<Collider>()->touches(*left.get<Collider>()));
}

TEST_F(ColliderTest, FindsWhatLiesInACircleAndOnALayer) {
  circle("near", {2, 0}).setLayer("map");
  circle("far", {9, 0});
  polygon("hook", {-2, 0}, hook);
  EXPECT_THAT(names(Collider::within({0, 0}, 1.5f)), UnorderedElementsAre("near", "hook"));
  EXPECT_THAT(names(Collider::within({0, 0}, 20, "map")), ElementsAre("near"));
  // In the hook's own coordinates this is (1.5, 2), in its hollow; the next point is (0.5, 2), in
  // its upright arm.
  EXPECT_THAT(names(Collider::at({-0.5f, 2})), IsEmpty());
  EXPECT_THAT(names(Collider::at({-1.5f, 2})), ElementsAre("hook"));
}

TEST_F(ColliderTest, APolygonSurroundsAMeshWithTheTightestLine) {
  SceneObject& sea = Scene::root().addChild("sea");
  auto& mesh = sea.add<MeshRenderer>();
  // The points (0, -1) and (0, 0) lie inside the line around the other four, so four corners
  // remain and the dent at (0, -1.5) counts as sea.
  mesh.vertices = {{-2, -2}, {0, -1}, {2, -2}, {0, 0}, {2, 2}, {-2, 2}};
  sea.add<PolygonCollider>().surround(mesh);
  EXPECT_EQ(sea.get<PolygonCollider>()->points.size(), 4u);
  EXPECT_THAT(names(Collider::at({0, -1.5f})), ElementsAre("sea"));
}
