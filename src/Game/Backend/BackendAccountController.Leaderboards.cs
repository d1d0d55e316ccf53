namespace RibbonRoom;

public sealed partial class BackendAccountController
{
    /// <summary>The player's level when the leaderboards were last fetched, or 0.</summary>
    private int _playerLevelAtLastLeaderboardFetch;

    public bool AreLeaderboardsUpToDate => _playerLevelAtLastLeaderboardFetch == PlayerLevel;

    /// <summary>Signs in if necessary and refreshes the leaderboards. Returns true if they are up to date.</summary>
    public async Task<bool> SignInAndRefreshLeaderboards()
    {
        UseTokenOfCurrentBackend();
        var token = LeaderboardEntity.token;
        var isFresh = await RefreshLeaderboards();
        // A new token means that the backend refused the old one, and also the save that was uploaded at the start of the game. So the save
        // is uploaded again.
        var gameRoot = GameRoot.Instance;
        if (LeaderboardEntity.token != token && gameRoot.AccountLinkController.IsAccountLinked)
            gameRoot.CloudSaves.StartSaveUpload(gameRoot.PlayerSave);
        return isFresh;
    }

    /// <summary>
    /// Fetches the leaderboards. If a request fails, the earlier leaderboards are kept and only the player's own row is updated.
    /// </summary>
    public async Task<bool> RefreshLeaderboards()
    {
        var level = PlayerLevel;
        var isFresh = await FetchProfileAndLeaderboards();
        if (isFresh)
            _playerLevelAtLastLeaderboardFetch = level;
        LeaderboardEntity.UpdateRanksAndPlayerLevel(PlayerLevel);
        SaveAccountAndNotify();
        return isFresh;
    }

    /// <summary>Stops at the first step that fails.</summary>
    private async Task<bool> FetchProfileAndLeaderboards()
    {
        var player = LeaderboardEntity;
        if (!BackendClient.IsConnected)
        {
            Log("Internet Inactive");
            return false;
        }
        var isLevelReported = _reportedPlayerLevel == PlayerLevel || await SignInAndReportPlayerLevel();
        if (!isLevelReported || !HasUsableToken)
        {
            Log("Leaderboard not authenticated");
            return false;
        }
        return await FetchProfile(player) && await FetchWorldLeaderboard(player) && await FetchCountryLeaderboard(player);
    }

    private static async Task<bool> FetchProfile(LeaderboardEntity player)
    {
        var profile = await BackendClient.FetchProfile(player);
        if (profile == null)
            return false;
        Log("GetProfile response received");
        player.SetRanks(profile);
        if (profile.has_coupons)
            InboxService.FetchNewMails().FireAndForget();
        return true;
    }

    private static async Task<bool> FetchWorldLeaderboard(LeaderboardEntity player)
    {
        var rows = await BackendClient.FetchWorldLeaderboard(player);
        if (rows == null)
            return false;
        Log($"GetLeaderboard response: {rows.Count} items");
        player.SetWorldLeaderboard(rows, PlayerLevel);
        return true;
    }

    private static async Task<bool> FetchCountryLeaderboard(LeaderboardEntity player)
    {
        var rows = await BackendClient.FetchCountryLeaderboard(player);
        if (rows == null)
            return false;
        Log($"GetCountryLeaderboard response: {rows.Count} items");
        player.SetCountryLeaderboard(rows, PlayerLevel);
        return true;
    }
}
