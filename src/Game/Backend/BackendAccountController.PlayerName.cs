/*
 * Decides whether the player is still to be asked for a name, and sends chosen names to the
 * backend. A rename needs a signed-in account, so it may sign in first, and that sign-in can
 * itself call SendChosenName for an earlier name.
 */
namespace RibbonRoom;

public sealed partial class BackendAccountController
{
    /// <summary>
    /// Inclusive: an install version of 4.4.0 is asked, 4.3.9 is not.
    /// </summary>
    private const string FirstGameVersionAskingForPlayerName = "4.4.0";

    public bool HasTemporaryPlayerName => CanAskForPlayerName || LeaderboardEntity.display_name == "";

    /// <summary>Players who installed the game before it asked for names are not asked.</summary>
    public bool CanAskForPlayerName =>
        !LeaderboardEntity.is_temp_name_setted
        && GeneralUtils.CompareAppVersions(Installation.GetInstallVersion(), FirstGameVersionAskingForPlayerName) >= 0;

    public async Task<BackendClient.NameChangeResult> ChangePlayerName(string playerName)
    {
        // Must precede the IsSignedIn check: a backend switch resets the reported level to 0,
        // which forces a new sign-in below.
        UseTokenOfCurrentBackend();
        if (!BackendClient.IsConnected)
            return BackendClient.NameChangeResult.NoConnection;
        var isSignedIn = IsSignedIn || await SignInAndReportPlayerLevel();
        if (!isSignedIn)
            return BackendClient.NameChangeResult.NoConnection;
        Log($"NameChange request (name={playerName})");
        var result = await BackendClient.ChangePlayerName(LeaderboardEntity, playerName);
        Log($"NameChange response: success={result.IsSuccess}, error={result.ErrorCode}");
        if (result.IsSuccess)
        {
            LeaderboardEntity.UpdateFromAccountResponse(result.AccountResponse!, updateRank: false);
            LeaderboardEntity.SetChosenName(playerName);
        }
        // Also runs after a refused name, because SendChosenName may have changed display_name
        // during sign-in without saving it.
        SaveAccountAndNotify();
        return result;
    }

    /// <summary>Ensures that the player is not asked for a name again.</summary>
    public void StopAskingForPlayerName()
    {
        LeaderboardEntity.is_temp_name_setted = true;
        SaveAccount();
    }

    /// <summary>
    /// If the request fails, display_name stays as the sign-in left it.
    /// </summary>
    private async Task SendChosenName(LeaderboardEntity player, string chosenName)
    {
        var nameChange = await BackendClient.ChangePlayerName(player, chosenName);
        if (nameChange.IsSuccess)
            player.display_name = chosenName;
    }
}
