using RibbonRoom.AnalyticsEvents;

namespace RibbonRoom;

/// <summary>Reports that the player has chosen a name.</summary>
internal sealed class LeaderboardReports : AnalyticsReportGroup
{
    public LeaderboardReports() =>
        AddReport<LeaderboardJoined>("leaderboard_signup")
            .AddPlayerLevelsAndCurrencies()
            .AddText("leaderboard_name", e => e.ChosenPlayerName)
            .AddSeasonPassValues();
}
