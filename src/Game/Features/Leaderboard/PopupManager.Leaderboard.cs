namespace VevazAzovaz.Popups;

public static partial class PopupManager
{
    public static void ShowLeaderboard() => ShowNow(PopupType.Leaderboard, () => Factory.Show<LeaderboardControllerView>(true));
}
