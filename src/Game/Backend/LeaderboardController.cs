using static RibbonRoom.ApiModels;

namespace RibbonRoom;

/// <summary>Keeps the player's account on the boards and the boards themselves.</summary>
public sealed partial class LeaderboardController
{
    /// <summary>What is reported beyond the experience at which the level begins.</summary>
    internal const int ReportedXpAboveLevelStart = 10;

    private const string FirstVersionAskingForName = "4.4.0";

    /// <summary>The level that the backend last heard of in this run of the game; 0 before the player has signed in.</summary>
    private int _reportedLevel;

    /// <summary>The level by which the boards place the player; 0 before this run of the game has fetched them.</summary>
    private int _levelInLeaderboards;

    private static MasterApiController Api => MasterController.Instance.MasterApiController;

    private static int Level => CurrentGame.PlayerLevel;

    public LeaderboardEntity LeaderboardEntity => field ??= Load();

    public bool HasTemporaryName => CanAskForName || LeaderboardEntity.display_name == "";

    /// <summary>Not those who had a name before the game began to ask.</summary>
    public bool CanAskForName =>
        !LeaderboardEntity.is_temp_name_setted
        && GeneralUtils.CompareAppVersions(ConfigClient.GetInstallVersion(), FirstVersionAskingForName) >= 0;

    public bool HasAuthToken => LeaderboardEntity is { is_blocked: false, token: not "" };

    /// <summary>Empty unless the backend that is asked now has given it out.</summary>
    public string Token =>
        HasTokenOfOtherBackend
            ? _otherTokensByBackend.GetValueOrDefault(GetBackendName(BackendUrl, ApiConfig.UsesNewBackend()), "")
            : LeaderboardEntity.token;

    private static string BackendUrl => ApiConfig.HasServer ? ApiConfig.GetBaseUrl() : "";

    private bool HasTokenOfOtherBackend =>
        LeaderboardEntity.token_address != BackendUrl || LeaderboardEntity.use_new_leaderboard != ApiConfig.UsesNewBackend();

    /// <summary>Name, places or boards have changed.</summary>
    public event Action? DataUpdated;

    /// <summary>Whether this run of the game has fetched the boards since the player has reached her level.</summary>
    public bool HasCurrentLeaderboards => _levelInLeaderboards == Level;

    private bool IsSignedIn => _reportedLevel > 0;

    /// <summary>Refreshes the boards, also when the backend has been switched since; answers whether they are fresh.</summary>
    public async Task<bool> Initialize()
    {
        SwitchToCurrentBackendToken();
        var token = LeaderboardEntity.token;
        var isFresh = await RefreshLeaderboard();
        // With a token that was refused, the save of this start has not brought what she has played on another device.
        var master = MasterController.Instance;
        if (LeaderboardEntity.token != token && master.AccountController.IsLinked)
            master.StartSaveUpload(master.BoardEntity);
        return isFresh;
    }

    /// <summary>The backend has refused the token; answers whether there is another.</summary>
    public async Task<bool> SignInAgain()
    {
        SwitchToCurrentBackendToken();
        var isDone = await SignIn();
        SaveAndNotify();
        return isDone;
    }

    /// <summary>
    /// Signs in if the backend hasn't heard of the player's level in this run of the game, and fetches the boards. Earlier ones stay when the
    /// backend fails, and the player's row follows her level.
    /// </summary>
    public async Task<bool> RefreshLeaderboard()
    {
        var level = Level;
        var isFresh = await FetchLeaderboards();
        if (isFresh)
            _levelInLeaderboards = level;
        LeaderboardEntity.UpdateRanking(Level);
        SaveAndNotify();
        return isFresh;
    }

    public async Task SubmitScore()
    {
        if (!IsSignedIn || !HasAuthToken)
        {
            await Initialize();
            return;
        }
        var (level, xp) = (Level, GetReportedTotalXP(Level));
        Log($"SubmitScore request (level={level}, xp={xp})");
        if (await Api.SendLeaderBoardSubmitScoreRequest(LeaderboardEntity, level, xp, CreateLevelSignature(level, xp)) is { } answer)
        {
            Log($"SubmitScore response: rank={answer.rank}, level={answer.level}");
            SaveLoginResponse(answer, updateRank: true);
            _reportedLevel = level;
        }
        await RefreshLeaderboard();
    }

    public async Task<MasterApiController.NameChangeResult> UpdateUserName(string userName)
    {
        SwitchToCurrentBackendToken();
        if (!MasterApiController.IsConnected || (!IsSignedIn && !await SignIn()))
            return MasterApiController.NameChangeResult.NoConnection;
        Log($"NameChange request (name={userName})");
        var result = await Api.SendLeaderBoardNameChangeRequest(LeaderboardEntity, userName);
        Log($"NameChange response: success={result.IsSuccess}, error={result.ErrorCode}");
        if (result.IsSuccess)
        {
            LeaderboardEntity.UpdateAccount(result.LoginResponse!, updateRank: false);
            LeaderboardEntity.SetChosenName(userName);
        }
        SaveAndNotify();
        return result;
    }

    /// <summary>The boards keep testers apart.</summary>
    public async Task UpdateTesterStatus()
    {
        if (!IsSignedIn || LeaderboardEntity.is_tester == ConfigClient.IsTester())
            return;
        if (await Api.SendLeaderBoardUpdateRequest(LeaderboardEntity) is not { } answer)
            return;
        SaveLoginResponse(answer, updateRank: false);
        await RefreshLeaderboard();
    }

    /// <summary>The player is not asked for a name again.</summary>
    public void MarkNameChosen()
    {
        LeaderboardEntity.is_temp_name_setted = true;
        Save();
    }

    /// <summary>The backend has deleted the account. The next start makes a new one.</summary>
    public void ClearAccount()
    {
        var player = LeaderboardEntity;
        (player.token, player.rank, player.rank_country) = ("", 0, 0);
        player.leaderboard_items = player.country_leaderboard_items = null;
        ResetReportedLevels();
        SaveAndNotify();
    }

    /// <summary>Each step needs the one before.</summary>
    private async Task<bool> FetchLeaderboards()
    {
        var player = LeaderboardEntity;
        if (!MasterApiController.IsConnected)
        {
            Log("Internet Inactive");
            return false;
        }
        if ((_reportedLevel != Level && !await SignIn()) || !HasAuthToken)
        {
            Log("Leaderboard not authenticated");
            return false;
        }
        if (await Api.SendLeaderBoardGetProfileRequest(player) is not { } profile)
            return false;
        Log("GetProfile response received");
        player.SetLeaderboardProfile(profile);
        if (profile.has_coupons)
            InboxService.FetchNewMails().FireAndForget();
        if (await Api.FetchLeaderboard(player) is not { } world)
            return false;
        Log($"GetLeaderboard response: {world.Count} items");
        player.SetLeaderboard(world, Level);
        if (await Api.FetchCountryLeaderboard(player) is not { } country)
            return false;
        Log($"GetCountryLeaderboard response: {country.Count} items");
        player.SetCountryLeaderboard(country, Level);
        return true;
    }

    private void ResetReportedLevels() => _reportedLevel = _levelInLeaderboards = 0;

    private async Task<bool> SignIn()
    {
        var player = LeaderboardEntity;
        if (CurrentGame.Player == null)
            return false;
        var (level, xp) = (Level, GetReportedTotalXP(Level));
        var proof = CreateLevelSignature(level, xp);
        var nickname = player.display_name;
        Log($"Auth {(player.IsUserCreated() ? "login" : "create-user")} request (level={level}, xp={xp})");
        var answer = player.IsUserCreated()
            ? await Api.SendLeaderBoardLoginUserRequest(player, level, xp, proof)
            : await Api.SendLeaderBoardCreateUserRequest(player, level, xp, proof);
        if (answer == null)
        {
            Log("Auth response: null (failed)");
            return false;
        }
        SaveLoginResponse(answer, updateRank: true);
        Log($"Auth response: hasToken={HasAuthToken}, blocked={answer.is_blocked}, rank={answer.rank}");
        _reportedLevel = level;
        // A name from before the account is news to the backend, which may have given another.
        if (player.is_display_name_changed && nickname != "" && nickname != answer.display_name)
            if ((await Api.SendLeaderBoardNameChangeRequest(player, nickname)).IsSuccess)
                player.display_name = nickname;
        return true;
    }

    /// <summary>At once on disk: the game may be closed before the lists have come.</summary>
    private void SaveLoginResponse(LoginResponse response, bool updateRank)
    {
        LeaderboardEntity.UpdateAccount(response, updateRank);
        Save();
    }

    /// <summary>Each backend has given out its own, and may be asked again one day.</summary>
    private void SwitchToCurrentBackendToken()
    {
        if (!HasTokenOfOtherBackend)
            return;
        var (player, isNew) = (LeaderboardEntity, ApiConfig.UsesNewBackend());
        _otherTokensByBackend.Remove(GetBackendName(BackendUrl, isNew), out var token);
        if (player.token != "")
        {
            LogManager.Log("Leaderboard backend switched. Clearing token for re-authentication.");
            _otherTokensByBackend[GetBackendName(player.token_address, player.use_new_leaderboard)] = player.token;
        }
        (player.token, player.token_address, player.use_new_leaderboard) = (token ?? "", BackendUrl, isNew);
        ResetReportedLevels();
    }

    private static string GetBackendName(string url, bool isNewBackend) => $"{(isNewBackend ? "new" : "old")} {url}";

    private static int[] GetXPBounds(int level) => CurrentGame.Balance.BalanceLevelRewardConfig.LevelData.GetTotalXPRangeOfLevel(level);

    /// <summary>The backend compares levels, so all players of a level report the same experience.</summary>
    private static int GetReportedTotalXP(int level) => GetXPBounds(level)[0] + ReportedXpAboveLevelStart;

    private static string CreateLevelSignature(int level, int xp) =>
        LevelSignature.Create(level, xp, GetXPBounds(level), BuildConfig.Instance.BackendSecret);

    private static void Log(string message) => LogManager.Log("[Leaderboard] " + message);

    private void SaveAndNotify()
    {
        Save();
        DataUpdated?.Invoke();
    }
}
