#pragma once
#include <string>

#include "client/saves/SaveFile.hpp"
#include "core/level/DateTime.hpp"

// A damaged campaign comes back as the copy before it was, or not at all. What was played since is lost here, but may
// be on another device: whoever then goes on here is asked, as if both had gone on from there.
namespace Gushmere::Client::FallBacks {

// What became of a campaign's file, and when the one that is left was played. Nothing for all other files and troubles.
void Note(const SaveFile& file, SaveTrouble trouble, DateTime left);
bool HasLost(const std::string& campaign, DateTime stamp);
DateTime GetLeft(const std::string& campaign);
void Forget(const std::string& campaign);  // it is settled

}  // namespace Gushmere::Client::FallBacks
