using static RibbonRoom.ReportEvents;

namespace RibbonRoom;

/// <summary>Reports that the player has chosen a name.</summary>
internal sealed class LeaderboardReports : ReportTable
{
    public LeaderboardReports() =>
        AddReport<LeaderboardJoined>("leaderboard_signup")
            .AddCommonPlayerValues()
            .AddText("leaderboard_name", e => e.LeaderboardName)
            .AddSeasonValues();
}
