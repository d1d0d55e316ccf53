using static RibbonRoom.ApiModels;

namespace RibbonRoom;

/// <summary>Keeps the player's account on the boards and the boards themselves.</summary>
public sealed partial class LeaderboardController
{
    /// <summary>What is reported beyond the experience at which the level begins.</summary>
    internal const int ExtraXp = 10;

    private const string ChangeNamePopupShowLogicChangeVersion = "4.4.0";

    /// <summary>The level that the backend last heard of in this run of the game; 0 before the player has signed in.</summary>
    private int _toldLevel;

    /// <summary>The level by which the boards place the player; 0 before this run of the game has fetched them.</summary>
    private int _placedLevel;

    private static MasterApiController Api => MasterController.Instance.MasterApiController;

    private static int Level => CurrentGame.PlayerLevel;

    public LeaderboardEntity LeaderboardEntity => field ??= Load();

    public bool HasTemporaryName => MayAskForName || LeaderboardEntity.display_name == "";

    /// <summary>Not those who had a name before the game began to ask.</summary>
    public bool MayAskForName =>
        !LeaderboardEntity.is_temp_name_setted
        && GeneralUtils.CompareAppVersions(ConfigClient.GetInstallVersionOfBoardEntity(), ChangeNamePopupShowLogicChangeVersion) >= 0;

    public bool HasAuthToken => LeaderboardEntity is { is_blocked: false, token: not "" };

    /// <summary>Empty unless the backend that is asked now has given it out.</summary>
    public string Token =>
        HoldsForeignToken ? _otherTokens.GetValueOrDefault(NameOf(Address, ApiConfig.IsUseNewLeaderboard()), "") : LeaderboardEntity.token;

    private static string Address => ApiConfig.HasServer ? ApiConfig.GetBaseUrl() : "";

    private bool HoldsForeignToken =>
        LeaderboardEntity.token_address != Address || LeaderboardEntity.use_new_leaderboard != ApiConfig.IsUseNewLeaderboard();

    /// <summary>Name, places or boards have changed.</summary>
    public event Action? OnDataUpdated;

    /// <summary>Whether this run of the game has fetched the boards since the player has reached her level.</summary>
    public bool HasPresentBoards => _placedLevel == Level;

    private bool IsSignedIn => _toldLevel > 0;

    /// <summary>Refreshes the boards, also when the backend has been switched since; answers whether they are fresh.</summary>
    public async Task<bool> Initialize()
    {
        ExchangeForeignToken();
        var token = LeaderboardEntity.token;
        var isFresh = await RefreshLeaderboard();
        // With a token that was refused, the save of this start has not brought what she has played on another device.
        var master = MasterController.Instance;
        if (LeaderboardEntity.token != token && master.AccountController.IsLinked)
            master.SaveDataToCloud(master.BoardEntity);
        return isFresh;
    }

    /// <summary>The backend has refused the token; answers whether there is another.</summary>
    public async Task<bool> SignInAnew()
    {
        ExchangeForeignToken();
        var isDone = await SignIn();
        SaveAndTell();
        return isDone;
    }

    /// <summary>
    /// Signs in if the backend hasn't heard of the player's level in this run of the game, and fetches the boards. Earlier ones stay when the
    /// backend fails, and the player's row follows her level.
    /// </summary>
    public async Task<bool> RefreshLeaderboard()
    {
        var level = Level;
        var isFresh = await FetchBoards();
        if (isFresh)
            _placedLevel = level;
        LeaderboardEntity.UpdateRanking(Level);
        SaveAndTell();
        return isFresh;
    }

    public async Task SubmitScore()
    {
        if (!IsSignedIn || !HasAuthToken)
        {
            await Initialize();
            return;
        }
        var (level, xp) = (Level, GetVirtualTotalXP(Level));
        Log($"SubmitScore request (level={level}, xp={xp})");
        if (await Api.SendLeaderBoardSubmitScoreRequest(LeaderboardEntity, level, xp, GetLevelProof(level, xp)) is { } answer)
        {
            Log($"SubmitScore response: rank={answer.rank}, level={answer.level}");
            Take(answer, updateRank: true);
            _toldLevel = level;
        }
        await RefreshLeaderboard();
    }

    public async Task<MasterApiController.Result> UpdateUserName(string userName)
    {
        ExchangeForeignToken();
        if (!MasterApiController.IsConnected || (!IsSignedIn && !await SignIn()))
            return MasterApiController.Result.NoConnection;
        Log($"NameChange request (name={userName})");
        var result = await Api.SendLeaderBoardNameChangeRequest(LeaderboardEntity, userName);
        Log($"NameChange response: success={result.IsSuccess}, error={result.ErrorCode}");
        if (result.IsSuccess)
        {
            LeaderboardEntity.UpdateUser(result.LoginResponse!, updateRank: false);
            LeaderboardEntity.NameChanged(userName);
        }
        SaveAndTell();
        return result;
    }

    /// <summary>The boards keep testers apart.</summary>
    public async Task UpdateTesterStatus()
    {
        if (!IsSignedIn || LeaderboardEntity.is_tester == ConfigClient.IsTester())
            return;
        if (await Api.SendLeaderBoardUpdateRequest(LeaderboardEntity) is not { } answer)
            return;
        Take(answer, updateRank: false);
        await RefreshLeaderboard();
    }

    /// <summary>The player is not asked for a name again.</summary>
    public void KeepName()
    {
        LeaderboardEntity.is_temp_name_setted = true;
        Save();
    }

    /// <summary>The backend has deleted the account. The next start makes a new one.</summary>
    public void Forget()
    {
        var player = LeaderboardEntity;
        (player.token, player.rank, player.rank_country) = ("", 0, 0);
        player.leaderboard_items = player.country_leaderboard_items = null;
        EndSession();
        SaveAndTell();
    }

    /// <summary>Each step needs the one before.</summary>
    private async Task<bool> FetchBoards()
    {
        var player = LeaderboardEntity;
        if (!MasterApiController.IsConnected)
        {
            Log("Internet Inactive");
            return false;
        }
        if ((_toldLevel != Level && !await SignIn()) || !HasAuthToken)
        {
            Log("Leaderboard not authenticated");
            return false;
        }
        if (await Api.SendLeaderBoardGetProfileRequest(player) is not { } profile)
            return false;
        Log("GetProfile response received");
        player.SetLeaderboardProfile(profile);
        if (profile.has_coupons)
            CouponClientService.OnLeaderboardResponseFinalized().Forget();
        if (await Api.GetLeaderBoardRequest(player) is not { } world)
            return false;
        Log($"GetLeaderboard response: {world.Count} items");
        player.SetLeaderboard(world, Level);
        if (await Api.GetCountryLeaderBoardRequest(player) is not { } country)
            return false;
        Log($"GetCountryLeaderboard response: {country.Count} items");
        player.SetLeaderboardCountry(country, Level);
        return true;
    }

    private void EndSession() => _toldLevel = _placedLevel = 0;

    private async Task<bool> SignIn()
    {
        var player = LeaderboardEntity;
        if (CurrentGame.Player == null)
            return false;
        var (level, xp) = (Level, GetVirtualTotalXP(Level));
        var proof = GetLevelProof(level, xp);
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
        Take(answer, updateRank: true);
        Log($"Auth response: hasToken={HasAuthToken}, blocked={answer.is_blocked}, rank={answer.rank}");
        _toldLevel = level;
        // A name from before the account is news to the backend, which may have given another.
        if (player.is_display_name_changed && nickname != "" && nickname != answer.display_name)
            if ((await Api.SendLeaderBoardNameChangeRequest(player, nickname)).IsSuccess)
                player.display_name = nickname;
        return true;
    }

    /// <summary>At once on disk: the game may be closed before the lists have come.</summary>
    private void Take(LoginResponse answer, bool updateRank)
    {
        LeaderboardEntity.UpdateUser(answer, updateRank);
        Save();
    }

    /// <summary>Each backend has given out its own, and may be asked again one day.</summary>
    private void ExchangeForeignToken()
    {
        if (!HoldsForeignToken)
            return;
        var (player, isNew) = (LeaderboardEntity, ApiConfig.IsUseNewLeaderboard());
        _otherTokens.Remove(NameOf(Address, isNew), out var token);
        if (player.token != "")
        {
            LogManager.Log("Leaderboard backend switched. Clearing token for re-authentication.");
            _otherTokens[NameOf(player.token_address, player.use_new_leaderboard)] = player.token;
        }
        (player.token, player.token_address, player.use_new_leaderboard) = (token ?? "", Address, isNew);
        EndSession();
    }

    private static string NameOf(string address, bool isNew) => $"{(isNew ? "new" : "old")} {address}";

    private static int[] GetXPBounds(int level) => CurrentGame.Balance.BalanceLevelRewardConfig.LevelData.GetMinMaxXPOfLevel(level);

    /// <summary>The backend compares levels, so all players of a level report the same experience.</summary>
    private static int GetVirtualTotalXP(int level) => GetXPBounds(level)[0] + ExtraXp;

    private static string GetLevelProof(int level, int xp) =>
        LevelSignature.Of(level, xp, GetXPBounds(level), BuildConfig.Instance.BackendSecret);

    private static void Log(string message) => LogManager.Log("[Leaderboard] " + message);

    private void SaveAndTell()
    {
        Save();
        OnDataUpdated?.Invoke();
    }
}
