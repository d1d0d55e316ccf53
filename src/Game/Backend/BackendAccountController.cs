using static RibbonRoom.BackendApiModels;

namespace RibbonRoom;

public sealed partial class BackendAccountController
{
    internal const int XpAddedToLevelStartForBackend = 10;

    /// <summary>The last level that was reported to the backend, or 0 before the player has signed in.</summary>
    private int _reportedPlayerLevel;

    private static BackendClient BackendClient => GameRoot.Instance.BackendClient;

    private static int PlayerLevel => CurrentGame.PlayerLevel;

    public LeaderboardEntity LeaderboardEntity => field ??= LoadAccount();

    public bool HasUsableToken => LeaderboardEntity is { is_blocked: false, token: not "" };

    private static string BackendUrl => BackendApiConfig.IsBackendConfigured ? BackendApiConfig.GetBackendUrl() : "";

    public event Action? AccountOrLeaderboardsChanged;

    private bool IsSignedIn => _reportedPlayerLevel > 0;

    /// <summary>Returns true if there is a new token.</summary>
    public async Task<bool> SignInAgain()
    {
        UseTokenOfCurrentBackend();
        var isDone = await SignInAndReportPlayerLevel();
        SaveAccountAndNotify();
        return isDone;
    }

    public async Task ReportPlayerLevel()
    {
        if (!IsSignedIn || !HasUsableToken)
        {
            await SignInAndRefreshLeaderboards();
            return;
        }
        var level = PlayerLevel;
        var xp = GetTotalXPToReport(level);
        Log($"SubmitScore request (level={level}, xp={xp})");
        var signature = CreatePlayerLevelSignature(level, xp);
        var response = await BackendClient.ReportPlayerLevel(LeaderboardEntity, level, xp, signature);
        if (response != null)
        {
            Log($"SubmitScore response: rank={response.rank}, level={response.level}");
            SaveAccountResponse(response, updateRank: true);
            _reportedPlayerLevel = level;
        }
        await RefreshLeaderboards();
    }

    /// <summary>Reports whether the player is a tester, because testers have separate leaderboards.</summary>
    public async Task ReportTesterStatus()
    {
        if (!IsSignedIn || LeaderboardEntity.is_tester == Installation.IsTester())
            return;
        var response = await BackendClient.ReportTesterStatus(LeaderboardEntity);
        if (response == null)
            return;
        SaveAccountResponse(response, updateRank: false);
        await RefreshLeaderboards();
    }

    /// <summary>Clears the account on this device after the backend has deleted it. The next start creates a new account.</summary>
    public void ClearAccount()
    {
        var player = LeaderboardEntity;
        (player.token, player.rank, player.rank_country) = ("", 0, 0);
        player.leaderboard_items = player.country_leaderboard_items = null;
        MarkAsSignedOut();
        SaveAccountAndNotify();
    }

    private void MarkAsSignedOut() => _reportedPlayerLevel = _playerLevelAtLastLeaderboardFetch = 0;

    private async Task<bool> SignInAndReportPlayerLevel()
    {
        var player = LeaderboardEntity;
        if (CurrentGame.Player == null)
            return false;
        var level = PlayerLevel;
        var xp = GetTotalXPToReport(level);
        var signature = CreatePlayerLevelSignature(level, xp);
        var nameBeforeSignIn = player.display_name;
        var hasAccount = player.IsAccountCreated();
        Log($"Auth {(hasAccount ? "login" : "create-user")} request (level={level}, xp={xp})");
        var response = hasAccount
            ? await BackendClient.SignInOrRecreateAccount(player, level, xp, signature)
            : await BackendClient.CreateAccount(player, level, xp, signature);
        if (response == null)
        {
            Log("Auth response: null (failed)");
            return false;
        }
        SaveAccountResponse(response, updateRank: true);
        Log($"Auth response: hasToken={HasUsableToken}, blocked={response.is_blocked}, rank={response.rank}");
        _reportedPlayerLevel = level;
        // The backend doesn't know a name that the player chose before the account existed, so it is sent now.
        var hasChosenName = player.is_display_name_changed && nameBeforeSignIn != "";
        if (hasChosenName && nameBeforeSignIn != response.display_name)
            await SendChosenName(player, nameBeforeSignIn);
        return true;
    }

    /// <summary>Saves the account from a response immediately, because the player may close the game soon.</summary>
    private void SaveAccountResponse(AccountResponse response, bool updateRank)
    {
        LeaderboardEntity.UpdateFromAccountResponse(response, updateRank);
        SaveAccount();
    }

    private static int[] GetTotalXPRangeOfLevel(int level) =>
        CurrentGame.Balance.LevelRewardsConfig.LevelData.GetTotalXPAtLevelStartAndEnd(level);

    /// <summary>The backend only compares levels, so all players of a level report the same XP.</summary>
    private static int GetTotalXPToReport(int level) => GetTotalXPRangeOfLevel(level)[0] + XpAddedToLevelStartForBackend;

    private static string CreatePlayerLevelSignature(int level, int xp) =>
        PlayerLevelSignature.Create(level, xp, GetTotalXPRangeOfLevel(level), BuildConfig.Instance.BackendSecret);

    private static void Log(string message) => LogManager.Log("[Leaderboard] " + message);

    private void SaveAccountAndNotify()
    {
        SaveAccount();
        AccountOrLeaderboardsChanged?.Invoke();
    }
}
