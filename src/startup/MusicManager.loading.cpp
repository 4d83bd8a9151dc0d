// All short sounds, fetched before they are heard.
#include "core/MusicManager.h"

#include "engine/audio.h"
#include "engine/hotfix.h"
#include "startup/AALoader.h"

void MusicManager::LoadSound() {
  HOTFIX(this);
  // addClip() gets the clips inside the callback, so code after LoadSound() can't count on the
  // sounds being there yet.
  AALoader::Loader().LoadGroupAssets<AudioClip>("audio_se", mine([this](const auto&, const auto& clips) {
                                                  for (const auto& clip : clips) addClip(clip);
                                                }));
}
