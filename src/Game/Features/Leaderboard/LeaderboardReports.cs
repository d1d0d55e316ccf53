using static RibbonRoom.ReportEvents;

namespace RibbonRoom;

/// <summary>That the player has given herself a name.</summary>
internal sealed class LeaderboardReports : ReportTable
{
    public LeaderboardReports() =>
        AddReport<LeaderboardJoined>("leaderboard_signup")
            .AddCommonPlayerValues()
            .AddText("leaderboard_name", e => e.LeaderboardName)
            .AddSeasonValues();
}
