namespace RibbonRoom;

/// <summary>Where the backend lives and how a request introduces itself. The remote configuration may change both between two requests.</summary>
public static class ApiConfig
{
    /// <summary>Whether there is a server at all; without one the game answers itself.</summary>
    public static bool HasServer => Addresses.Any(address => address != "");

    /// <summary>Rows of a board.</summary>
    public static int LeaderboardLimit => Config.LeaderboardLimit;

    private static string[] Addresses =>
        [Config.BackendAddress, Config.BackendAddressDev, Config.OldBackendAddress, Config.OldBackendAddressDev];

    private static BuildConfig Config => BuildConfig.Instance;

    private static string NewAddress => App.IsDeveloper ? Config.BackendAddressDev : Config.BackendAddress;

    private static string OldAddress => App.IsDeveloper ? Config.OldBackendAddressDev : Config.OldBackendAddress;

    /// <summary>The remote configuration chooses between two generations of the backend. Where only one has an address, that one is asked.</summary>
    public static bool IsUseNewLeaderboard() => OldAddress == "" || (NewAddress != "" && RemoteFeatures.Main.Value.use_new_leaderboard);

    public static string GetBaseUrl() => IsUseNewLeaderboard() ? NewAddress : OldAddress;

    /// <summary>The old generation has none.</summary>
    public static string GetBaseAppKey() =>
        !IsUseNewLeaderboard() ? ""
        : App.IsDeveloper ? Config.BackendAppKeyDev
        : Config.BackendAppKey;

    public static Dictionary<string, string> GetBaseRequestHeaders()
    {
        Dictionary<string, string> headers = [];
        if (GetBaseAppKey() is { Length: > 0 } key)
            headers["App-Key"] = key;
        if (IsUseNewLeaderboard())
            headers["Version"] = $"{UserAttributes.ConvertVersionToInt(App.Version)}";
        headers["user-id"] = MasterController.GetDeviceUniqueIdentifier();
        return headers;
    }

    public static string SaveEndpoint() => "/user/save";

    public static string SocialLoginEndpoint() => "/user/social/login";

    public static string SocialLogoutEndpoint() => "/user/social/logout";

    public static string ClearEndpoint() => "/user/clear";

    public static string LoginEndpoint() => "/user/login";

    public static string CreateEndpoint() => "/user/create";

    public static string ScoreEndpoint() => "/user/score/submit";

    public static string ProfileEndpoint() => "/user/profile";

    public static string UpdateEndpoint() => "/user/update";

    /// <summary>Another service than the rest; empty while there is none.</summary>
    public static string RatingEndpoint() => Settings.Get("RatingAddress") is { Length: > 0 } address ? address + "/level/rating" : "";

    public static string LeaderboardEndpoint() => $"/leaderboard/limit/{LeaderboardLimit}";

    public static string LeaderboardCountryEndpoint(string countryCode) =>
        $"/leaderboard/country/{Uri.EscapeDataString(countryCode)}/limit/{LeaderboardLimit}";

    public static string CouponEndpoint(string userId) => $"/user/coupon?user_id={Uri.EscapeDataString(userId)}";

    public static string UsedCouponEndpoint(string userId) => $"/user/coupon/use?user_id={Uri.EscapeDataString(userId)}";
}
