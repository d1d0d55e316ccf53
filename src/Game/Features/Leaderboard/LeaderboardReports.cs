using static RibbonRoom.ReportEvent;

namespace RibbonRoom;

/// <summary>That the player has given herself a name.</summary>
internal sealed class LeaderboardReports : ReportTable
{
    public LeaderboardReports() =>
        Row<LeaderboardSignup>("leaderboard_signup").Common().Text("leaderboard_name", e => e.LeaderboardName).Season();
}
