/*
 * Moves the account's creation back by the given days in the local backend, then reloads the
 * leaderboards so that the change shows.
 */
namespace RibbonRoom;

internal static class LeaderboardCheats
{
    [Cheat("Simulates this number of days for the bots of the leaderboard")]
    public static void AgeTown(int days = 30)
    {
        // The pattern refuses other backends and also supplies the typed variable used below.
        if (BackendClient.CurrentBackend is not LocalBackend town)
            throw new CheatRefusedException("The leaderboard comes from a real server, so it cannot be changed here");
        var leaderboard = GameRoot.Instance.BackendAccountController;
        town.BackdateAccountCreation(leaderboard.LeaderboardEntity.corvane_id, days);
        // Nothing waits for the reload, so the command returns before the new list is there.
        leaderboard.RefreshLeaderboards().FireAndForget();
    }
}
