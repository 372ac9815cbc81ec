#pragma once

// What a sensible player does between two runs, by finger. Each begins and ends on the title's map.
namespace script::Chores {

void DoAll();  // but what costs money

void TakeGifts();
void TakeMissions();
void BuyGems();
void OpenChests();
void BuyStones();
void SendExpeditions();
void ChooseParty();
void FuseItems();
void WearTheBest();
void SpendCoins();
void VisitMarket();

}  // namespace script::Chores
