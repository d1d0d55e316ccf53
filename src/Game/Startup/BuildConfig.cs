using System.Runtime.CompilerServices;

namespace RibbonRoom;

/// <summary>What differs from one build to another. Each value is the setting of the same name.</summary>
public sealed partial class BuildConfig
{
    public static BuildConfig Instance { get; } = new();

    public string BuildNumber => GetSetting();
    public string MarketUrl => GetSetting();

    /// <summary>Where a player may tell others what she thinks of the game. Without it she is not asked for stars.</summary>
    public string ReviewUrl => GetSetting();
    public string PrivacyPolicyUrl => GetSetting();
    public string TermsOfServiceUrl => GetSetting();
    public string ShopPackageIdPrefixAndroid => GetSetting();
    public string ShopPackageIdPrefixIOS => GetSetting();

    /// <summary>Where packs of content come from: a folder on any web server, by HTTPS. Empty for none.</summary>
    public string AddressableCdnHost => GetSetting();

    /// <summary>The publisher, whose mark the game starts with.</summary>
    public string Company => GetSetting();

    /// <summary>The backend's base address; without any the player's record stays on this machine.</summary>
    public string BackendAddress => GetSetting();
    public string BackendAddressDev => GetSetting();
    public string BackendAppKey => GetSetting();
    public string BackendAppKeyDev => GetSetting();

    /// <summary>The backend of before, for as long as the remote configuration still sends players there.</summary>
    public string OldBackendAddress => GetSetting();
    public string OldBackendAddressDev => GetSetting();

    /// <summary>How many rows of a board the game asks for.</summary>
    public int LeaderboardLimit => int.TryParse(GetSetting(), out var rows) && rows > 0 ? rows : 100;

    /// <summary>Shared with the backend, which recognises the game's requests by it.</summary>
    public string BackendSecret => GetSetting();

    public string GetShopPackageIdPrefix(string platform) =>
        platform == GeneralUtils.PlatformIOS ? ShopPackageIdPrefixIOS : ShopPackageIdPrefixAndroid;

    private static string GetSetting([CallerMemberName] string name = "") => Settings.Get(name);
}
