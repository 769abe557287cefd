// What lower layers call of those above them, see assets/open_ends.h. ./test lists the ends that nobody has connected yet.
//   {Above::RemoveAllUnits, to<&ViewportManager::RemoveAllUnits>},
//   {handlerOf(PacketCode::SKILLS), to<&SkillManager::HandleSkillList>},
#include "app/audio_manager.h"
#include "app/feature_manager.h"
#include "app/live_setting_flag.h"
#include "data/above.h"
#include "data/database.h"
#include "data/language.h"
#include "net/above.h"
#include "net/fixed_packets.h"
#include "net/logger.h"
#include "net/sender.h"

[[maybe_unused]] static const ConnectedEnds data = {
    {Above::GetRandomTip, TipManager::GetRandomTip},
    {Above::CurrentSystemLanguage, [] { return the<LanguageManager>().CurrentSystemLanguage; }},
};
[[maybe_unused]] static const ConnectedEnds net = {
    {Above::ReportException, [](sv where, sv data) { Logger::LogException(where, true, data); }},
    {Above::SendLanguage, Sender::SendLanguage},
};
[[maybe_unused]] static const ConnectedEnds app = {
    {handlerOf(PacketCode::FEATURE_MANAGER), to<&FeatureManager::HandleFeature>},
    {Above::SendChatFlags, LiveSettingFlag::SendFlags},
    {Above::PlayClip,
     [](const std::string& clip) {
       if (auto* audio = AudioManager::Instance()) audio->PlayForce(clip);
     }},
};
