// A list of 10,000 scores may take 100 ms from the request until its rows are laid out.
#include <benchmark/benchmark.h>

#include "engine/text/Texts.h"
#include "game/Play.h"
#include "game/events/leaderboards/LeaderboardPopUpView.h"
#include "services/server/Server.h"

using namespace game;

static void ShowTenThousandScores(benchmark::State& state) {
    Play("prepare saves/MidGame.json; call parts/ToTitle.txt; home; call parts/ToRaid.txt; press RaidRankingButton; run 1");
    Value::Members entries;
    for (int i = 0; i < 10'000; ++i) {
        const std::string user = Format("player-with-a-long-id-{0}", i);
        entries.emplace_back(user,
                             ToValue(RankingEventManager::ScoreData{1 + i * 7919 % 900'000, user, Format("Player {0}", i), i % 3, i}));
    }
    services::Server& server = services::Server::Get();
    server.sql.Transaction([&] { server.tree.Write(RankingEventManager::GetScoreListKey("RaidBossTestEvent"), entries); });

    const Ref<LeaderboardPopUpView> board = LeaderboardPopUpView::Opened();
    for (auto _ : state) {
        board->ForceReloadLeaderboard();
        while (!board->GetCell(RankingEventManager::LEADERBOARD_MAX_DISPLAY_COUNT - 1)) World::Frame();
    }
    World::Shutdown();
}

BENCHMARK(ShowTenThousandScores)->Unit(benchmark::kMillisecond)->Iterations(10);
