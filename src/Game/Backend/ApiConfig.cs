namespace RibbonRoom;

/// <summary>Where the backend lives and how a request introduces itself. The remote configuration may change both between two requests.</summary>
public static class ApiConfig
{
    /// <summary>Whether there is a server at all; without one the game answers itself.</summary>
    public static bool HasServer => BackendUrls.Any(address => address != "");

    /// <summary>Rows of a board.</summary>
    public static int MaxLeaderboardRows => Config.LeaderboardLimit;

    private static string[] BackendUrls =>
        [Config.BackendAddress, Config.BackendAddressDev, Config.OldBackendAddress, Config.OldBackendAddressDev];

    private static BuildConfig Config => BuildConfig.Instance;

    private static string NewBackendUrl => App.IsDeveloper ? Config.BackendAddressDev : Config.BackendAddress;

    private static string OldBackendUrl => App.IsDeveloper ? Config.OldBackendAddressDev : Config.OldBackendAddress;

    /// <summary>The remote configuration chooses between two generations of the backend. Where only one has an address, that one is asked.</summary>
    public static bool UsesNewBackend() =>
        OldBackendUrl == "" || (NewBackendUrl != "" && RemoteFeatures.MainSwitches.Value.use_new_leaderboard);

    public static string GetBaseUrl() => UsesNewBackend() ? NewBackendUrl : OldBackendUrl;

    /// <summary>The old generation has none.</summary>
    public static string GetBaseAppKey() =>
        !UsesNewBackend() ? ""
        : App.IsDeveloper ? Config.BackendAppKeyDev
        : Config.BackendAppKey;

    public static Dictionary<string, string> GetBaseRequestHeaders()
    {
        Dictionary<string, string> headers = [];
        if (GetBaseAppKey() is { Length: > 0 } key)
            headers["App-Key"] = key;
        if (UsesNewBackend())
            headers["Version"] = $"{UserAttributes.ConvertVersionToInt(App.Version)}";
        headers["user-id"] = MasterController.GetDeviceUniqueIdentifier();
        return headers;
    }

    public static string GetSaveEndpoint() => "/user/save";

    public static string GetSocialLoginEndpoint() => "/user/social/login";

    public static string GetSocialLogoutEndpoint() => "/user/social/logout";

    public static string GetClearEndpoint() => "/user/clear";

    public static string GetLoginEndpoint() => "/user/login";

    public static string GetCreateEndpoint() => "/user/create";

    public static string GetScoreEndpoint() => "/user/score/submit";

    public static string GetProfileEndpoint() => "/user/profile";

    public static string GetUpdateEndpoint() => "/user/update";

    /// <summary>Another service than the rest; empty while there is none.</summary>
    public static string GetRatingUrl() => Settings.Get("RatingAddress") is { Length: > 0 } address ? address + "/level/rating" : "";

    public static string GetLeaderboardEndpoint() => $"/leaderboard/limit/{MaxLeaderboardRows}";

    public static string GetCountryLeaderboardEndpoint(string countryCode) =>
        $"/leaderboard/country/{Uri.EscapeDataString(countryCode)}/limit/{MaxLeaderboardRows}";

    public static string GetCouponEndpoint(string userId) => $"/user/coupon?user_id={Uri.EscapeDataString(userId)}";

    public static string GetUsedCouponEndpoint(string userId) => $"/user/coupon/use?user_id={Uri.EscapeDataString(userId)}";
}
