namespace RibbonRoom;

/// <summary>The URLs and headers of backend requests. The remote config can change them while the game runs.</summary>
public static class BackendApiConfig
{
    /// <summary>True if a backend URL is configured. Otherwise, the game uses its local server.</summary>
    public static bool IsBackendConfigured => BackendUrls.Any(address => address != "");

    public static int MaxLeaderboardRows => BuildConfig.LeaderboardLimit;

    private static string[] BackendUrls =>
        [BuildConfig.BackendAddress, BuildConfig.BackendAddressDev, BuildConfig.OldBackendAddress, BuildConfig.OldBackendAddressDev];

    private static BuildConfig BuildConfig => BuildConfig.Instance;

    private static string NewBackendUrl => App.IsDeveloperMode ? BuildConfig.BackendAddressDev : BuildConfig.BackendAddress;

    private static string OldBackendUrl => App.IsDeveloperMode ? BuildConfig.OldBackendAddressDev : BuildConfig.OldBackendAddress;

    /// <summary>
    /// True if requests go to the new version of the backend. The remote configuration decides, unless only one version has a URL.
    /// </summary>
    public static bool UsesNewBackend() =>
        OldBackendUrl == "" || (NewBackendUrl != "" && RemoteFeatures.MainSwitches.Value.use_new_leaderboard);

    public static string GetBackendUrl() => UsesNewBackend() ? NewBackendUrl : OldBackendUrl;

    /// <summary>Returns the app key for backend requests. It is empty for the old backend.</summary>
    public static string GetBackendAppKey() =>
        !UsesNewBackend() ? ""
        : App.IsDeveloperMode ? BuildConfig.BackendAppKeyDev
        : BuildConfig.BackendAppKey;

    public static Dictionary<string, string> GetBackendRequestHeaders()
    {
        Dictionary<string, string> headers = [];
        if (GetBackendAppKey() is { Length: > 0 } key)
            headers["App-Key"] = key;
        if (UsesNewBackend())
            headers["Version"] = $"{UserAttributes.ConvertVersionToInt(App.Version)}";
        headers["user-id"] = Installation.DeviceId;
        return headers;
    }

    public static string GetSaveUploadEndpoint() => "/user/save";

    public static string GetSocialLoginEndpoint() => "/user/social/login";

    public static string GetSocialLogoutEndpoint() => "/user/social/logout";

    public static string GetAccountDeletionEndpoint() => "/user/clear";

    public static string GetSignInEndpoint() => "/user/login";

    public static string GetAccountCreationEndpoint() => "/user/create";

    public static string GetLevelReportEndpoint() => "/user/score/submit";

    public static string GetProfileEndpoint() => "/user/profile";

    public static string GetAccountUpdateEndpoint() => "/user/update";

    /// <summary>The URL of the rating service, or an empty text if there is none.</summary>
    public static string GetSkillRatingServiceUrl() =>
        AppSettings.Get("RatingAddress") is { Length: > 0 } address ? address + "/level/rating" : "";

    public static string GetLeaderboardEndpoint() => $"/leaderboard/limit/{MaxLeaderboardRows}";

    public static string GetCountryLeaderboardEndpoint(string countryCode) =>
        $"/leaderboard/country/{Uri.EscapeDataString(countryCode)}/limit/{MaxLeaderboardRows}";

    public static string GetCouponListEndpoint(string userId) => $"/user/coupon?user_id={Uri.EscapeDataString(userId)}";

    public static string GetCouponUseEndpoint(string userId) => $"/user/coupon/use?user_id={Uri.EscapeDataString(userId)}";
}
