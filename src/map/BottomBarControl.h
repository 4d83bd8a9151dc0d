#pragma once

#include "engine/object.h"

// The designers' editing screen, which F11 opens: a bar with a button for each brush and one for buildings.
// Players come to the same panels through the build menu.
class BottomBarControl : public Component {
 public:
  static Ref<BottomBarControl> _instance;

  void OnClickTerrainMode();
  void OnClickRoadMode();
  void OnClickPavementMode();
  void OnClickBuildingMode();
  void ExitTerrainEditMode();
  void ExitRoadEditMode();
  void ExitPavementEditMode();
  void ExitBuildingEditMode();

  // Buttons of the panels, which only this screen shows: with them an edit begins.
  void paint(int ground);
  void layRoad(int way);
  void layPavement(int way);

  void created() override;
  void frame(float) override;
  static void members(Class&);

 private:
  using Handler = void (BottomBarControl::*)();
  void show(bool on);  // in place of the main screen's buttons
  void leaveTo(const Ref<SceneObject>& panel, Signal<>& exitEvent, Handler back);
  void comeBack(const Ref<SceneObject>& panel, Signal<>& exitEvent, Handler back);

  Bound<SceneObject> bar;
  Bound<SceneObject> panelTerrain, panelRoad, panelPavement;
  Ref<SceneObject> panelBuilding;
  std::vector<Ref<SceneObject>> kinds;  // what can be painted and laid
};
