using static VevazAzovaz.Backend.ApiModels;

namespace VevazAzovaz.Backend;

/// <summary>Keeps the player's account on the boards and the boards themselves.</summary>
public sealed partial class LeaderboardController
{
    /// <summary>What is reported beyond the experience at which the level begins.</summary>
    internal const int ExtraXp = 10;

    private const string ChangeNamePopupShowLogicChangeVersion = "4.4.0",
        StoreKey = "LeaderboardController",
        SecretFile = "account.json";

    private bool _isSignedIn;

    private static MasterApiController Api => MasterController.Instance.MasterApiController;

    private static int Level => Live.PlayerLevel;

    public LeaderboardEntity LeaderboardEntity => field ??= Load();

    public bool HasTemporaryName => MayAskForName || LeaderboardEntity.display_name == "";

    /// <summary>Not those who had a name before the game began to ask.</summary>
    public bool MayAskForName =>
        !LeaderboardEntity.is_temp_name_setted
        && GeneralUtils.CompareAppVersions(VeskClient.GetInstallVersionOfBoardEntity(), ChangeNamePopupShowLogicChangeVersion) >= 0;

    public bool HasAuthToken => LeaderboardEntity is { is_blocked: false, token: not "" };

    /// <summary>Name, places or boards have changed.</summary>
    public event Action? OnDataUpdated;

    /// <summary>Whether this run of the game has fetched the boards.</summary>
    public bool LeaderboardFetchedFromRemote { get; private set; }

    /// <summary>Signs in if this run of the game hasn't yet, and fetches the boards; answers whether they are fresh.</summary>
    public async Task<bool> Initialize()
    {
        ForgetForeignToken();
        return (_isSignedIn || await SignIn()) && await RefreshLeaderboard();
    }

    /// <summary>Each step needs the one before. Boards that were fetched earlier stay when one fails.</summary>
    public async Task<bool> RefreshLeaderboard()
    {
        var player = LeaderboardEntity;
        if (!HasAuthToken || !MasterApiController.IsConnected || await Api.SendLeaderBoardGetProfileRequest(player) is not { } profile)
            return false;
        (player.rank, player.rank_country) = (profile.rank, profile.rank_country);
        if (profile.has_coupons)
            CouponClientService.OnLeaderboardResponseFinalized().Forget();
        if (await Api.GetLeaderBoardRequest(player) is not { } world)
            return false;
        player.SetLeaderboard(world, Level);
        var country = await Api.GetCountryLeaderBoardRequest(player);
        if (country != null)
            player.SetLeaderboardCountry(country, Level);
        player.UpdateRanking(Level);
        LeaderboardFetchedFromRemote |= country != null;
        SaveAndTell();
        return country != null;
    }

    public async Task SubmitScore()
    {
        if (!_isSignedIn || !HasAuthToken)
        {
            await Initialize();
            return;
        }
        var (xp, proof) = Prove(Level);
        if (await Api.SendLeaderBoardSubmitScoreRequest(LeaderboardEntity, Level, xp, proof) is { } answer)
            LeaderboardEntity.UpdateUser(answer, true);
        await RefreshLeaderboard();
    }

    public async Task<MasterApiController.Result> UpdateUserName(string userName)
    {
        ForgetForeignToken();
        if (!MasterApiController.IsConnected || (!_isSignedIn && !await SignIn()))
            return MasterApiController.Result.NoConnection;
        var result = await Api.SendLeaderBoardNameChangeRequest(LeaderboardEntity, userName);
        if (!result.IsSuccess)
            return result;
        LeaderboardEntity.UpdateUser(result.LoginResponse!, false);
        LeaderboardEntity.NameChanged(userName);
        SaveAndTell();
        return result;
    }

    /// <summary>The boards keep testers apart.</summary>
    public async Task UpdateTesterStatus()
    {
        if (!_isSignedIn || LeaderboardEntity.is_tester == VeskClient.IsTester())
            return;
        LeaderboardEntity.is_tester = VeskClient.IsTester();
        if (await Api.SendLeaderBoardUpdateRequest(LeaderboardEntity) is not { } answer)
            return;
        LeaderboardEntity.UpdateUser(answer, false);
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
        _isSignedIn = false;
        SaveAndTell();
    }

    private async Task<bool> SignIn()
    {
        var player = LeaderboardEntity;
        if (!MasterApiController.IsConnected || Live.Player == null)
            return false;
        var (xp, proof) = Prove(Level);
        var nickname = player.display_name;
        var answer =
            player.token == ""
                ? await Api.SendLeaderBoardCreateUserRequest(player, Level, xp, proof)
                : await Api.SendLeaderBoardLoginUserRequest(player, Level, xp, proof);
        if (answer == null)
            return false;
        player.UpdateUser(answer, true);
        _isSignedIn = true;
        // A name from before the account is news to the backend, which may have given another.
        if (player.is_display_name_changed && nickname != "" && nickname != answer.display_name)
            if ((await Api.SendLeaderBoardNameChangeRequest(player, nickname)).IsSuccess)
                player.display_name = nickname;
        Save();
        return true;
    }

    private void ForgetForeignToken()
    {
        var player = LeaderboardEntity;
        var address = ApiConfig.HasServer ? ApiConfig.GetBaseUrl() : "";
        if (player.token_address == address && player.use_new_leaderboard == ApiConfig.IsUseNewLeaderboard())
            return;
        if (player.token != "")
            LogManager.Log("Leaderboard backend switched. Clearing token for re-authentication.");
        (player.token, player.token_address, player.use_new_leaderboard) = ("", address, ApiConfig.IsUseNewLeaderboard());
        _isSignedIn = false;
    }

    private static (int Xp, string Proof) Prove(int level)
    {
        var bounds = Live.Balance.BalanceLevelRewardConfig.LevelData.GetMinMaxXPOfLevel(level);
        var xp = bounds[0] + ExtraXp;
        return (xp, LevelProof.Of(level, xp, bounds, DezovGameConfig.Instance.BackendSecret));
    }

    private static LeaderboardEntity Load()
    {
        var player = JsonUtils.Load<LeaderboardEntity>(StoreKey) ?? new();
        if (player.corvane_id == "")
            player.corvane_id = MasterController.GetDeviceUniqueIdentifier();
        if (DataFiles.ReadSecret(SecretFile) is { } text && JsonUtils.Deserialize<Secrets>(text) is { } secrets)
            (player.token, player.password) = (secrets.token, secrets.password);
        if (player.password == "")
            player.password = PasswordOf(player.corvane_id);
        Save(player);
        return player;
    }

    private void Save() => Save(LeaderboardEntity);

    private static void Save(LeaderboardEntity player)
    {
        var secrets = JsonUtils.ForceSerializeToJson(new Secrets { token = player.token, password = player.password });
        if (secrets != DataFiles.ReadSecret(SecretFile))
            DataFiles.WriteSecret(SecretFile, secrets);
        JsonUtils.SaveString(StoreKey, JsonUtils.ForceSerializeToJson(player), true);
    }

    private void SaveAndTell()
    {
        Save();
        OnDataUpdated?.Invoke();
    }

    private sealed class Secrets
    {
        public string token = "";
        public string password = "";
    }
}
