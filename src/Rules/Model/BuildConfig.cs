using System.Runtime.CompilerServices;

namespace RibbonRoom;

/// <summary>The values that differ between builds.</summary>
public sealed partial class BuildConfig
{
    public static BuildConfig Instance { get; } = new();

    public string BuildNumber => GetSetting();
    public string MarketUrl => GetSetting();

    /// <summary>The page where players can publish a review. If it is empty, players are not asked for a rating.</summary>
    public string ReviewUrl => GetSetting();
    public string PrivacyPolicyUrl => GetSetting();
    public string TermsOfServiceUrl => GetSetting();
    public string ShopPackageIdPrefixAndroid => GetSetting();
    public string ShopPackageIdPrefixIOS => GetSetting();

    /// <summary>The HTTPS URL of the folder from which content packs are downloaded. Empty if nothing is downloaded.</summary>
    public string AddressableCdnHost => GetSetting();

    /// <summary>The publisher, whose logo is shown when the game starts.</summary>
    public string Company => GetSetting();

    /// <summary>The backend's base URL. If it is empty, the player's save stays on this computer.</summary>
    public string BackendAddress => GetSetting();
    public string BackendAddressDev => GetSetting();
    public string BackendAppKey => GetSetting();
    public string BackendAppKeyDev => GetSetting();

    /// <summary>The URL of the old backend. It is used until the remote configuration tells the game to use the new backend.</summary>
    public string OldBackendAddress => GetSetting();
    public string OldBackendAddressDev => GetSetting();

    /// <summary>How many rows of a leaderboard the game requests.</summary>
    public int LeaderboardLimit => int.TryParse(GetSetting(), out var rows) && rows > 0 ? rows : 100;

    /// <summary>With this secret, the backend recognizes requests that come from the game.</summary>
    public string BackendSecret => GetSetting();

    public string GetShopPackageIdPrefix(string platform) =>
        platform == GeneralUtils.IosPlatformName ? ShopPackageIdPrefixIOS : ShopPackageIdPrefixAndroid;

    private static string GetSetting([CallerMemberName] string name = "") => AppSettings.Get(name);
}
