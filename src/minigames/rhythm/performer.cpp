/*
 * Takes control of the player through a temporary eyes object, then poses and animates the figure
 * on the stage.
 */
#include "minigames/rhythm/performer.h"

#include "player/player.h"

Performer::Performer(const engine::Object& stage, const Pose& eyes, const Pose& body,
                     std::shared_ptr<engine::Controller> controller)
    : eyes_(engine::CreateObject("Eyes of the audience")), figure_(Player::Figure()) {
  eyes_->MoveToScene(stage.GetScene());
  eyes_->SetPosition(eyes.position);
  eyes_->SetRotation(eyes.rotation);
  // On failure the figure keeps its place and gets no motion, but the eyes object still exists
  // until the destructor removes it.
  if (!player_.Take(*eyes_, {})) return;
  figure_.UIModeOn([&](engine::Object& holder) {
    holder.SetLocalScale(engine::vec3(1));
    holder.SetPosition(body.position);
    holder.SetRotation(body.rotation);
  });
  figure_.graphic()->ShowBodyAndLegs();
  motion.Add(figure_.graphic()->animator(), std::move(controller));
}

Performer::~Performer() {
  player_.LetGo();
  engine::Destroy(eyes_.Get());
}
