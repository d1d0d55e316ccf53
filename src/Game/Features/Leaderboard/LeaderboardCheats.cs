namespace RibbonRoom;

internal static class LeaderboardCheats
{
    [Cheat("The neighbours play on for so many days")]
    public static void AgeTown(int days = 30)
    {
        if (MasterApiController.Backend is not LocalBackend town)
            throw new CheatRefusedException("The list comes from a server");
        var leaderboard = MasterController.Instance.LeaderboardController;
        town.MakeAccountOlder(leaderboard.LeaderboardEntity.corvane_id, days);
        leaderboard.RefreshLeaderboard().FireAndForget();
    }
}
