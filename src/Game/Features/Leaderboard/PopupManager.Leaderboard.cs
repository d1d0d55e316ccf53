/*
 * Hands ShowNow a callback that has the factory show LeaderboardControllerView.
 */
namespace VevazAzovaz.Popups;

public static partial class PopupManager
{
    public static void ShowLeaderboard() => ShowNow(() => Factory.Show<LeaderboardControllerView>(true));
}
