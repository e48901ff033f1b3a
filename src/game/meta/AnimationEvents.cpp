#include "meta/AnimationEvents.h"

#include "meta/MetaGame.h"
#include "platform/AudioManager.h"
#include "platform/AudioSource.h"

namespace {

void playOnce(const Component& from, std::string_view audio_object) {
    const Ref<AudioManager>& audio = from.scene().shared<AudioAccess>().manager;
    const auto* source = from.object().find<AudioSource>(audio_object);
    if (audio && source) audio->getSoundsProvider().play(source->clip(), source->volume());
}

}  // namespace

void AnimationEventActivator::PlayAnimationEventWithObject(std::string_view audio_object) {
    const MetaGame* island = MetaGame::of(scene());
    if (island && island->IsPlayingQuest()) playOnce(*this, audio_object);
}

void AnimationEventActivatorGUI::PlayAnimationEventWithObject(std::string_view audio_object) {
    playOnce(*this, audio_object);
}
