using System.Runtime.CompilerServices;

namespace RibbonRoom;

/// <summary>What differs from one build to another. Each value is the setting of the same name.</summary>
public sealed partial class BuildConfig
{
    public static BuildConfig Instance { get; } = new();

    public string BuildNumber => Get();
    public string MarketUrl => Get();

    /// <summary>Where a player may tell others what she thinks of the game. Without it she is not asked for stars.</summary>
    public string ReviewUrl => Get();
    public string PrivacyPolicyUrl => Get();
    public string TermsOfServiceUrl => Get();
    public string ShopPackageIdPrefixAndroid => Get();
    public string ShopPackageIdPrefixIOS => Get();

    /// <summary>Where packs of content come from: a folder on any web server, by HTTPS. Empty for none.</summary>
    public string AddressableCdnHost => Get();

    /// <summary>The publisher, whose mark the game starts with.</summary>
    public string Company => Get();

    /// <summary>The backend's base address; without any the player's record stays on this machine.</summary>
    public string BackendAddress => Get();
    public string BackendAddressDev => Get();
    public string BackendAppKey => Get();
    public string BackendAppKeyDev => Get();

    /// <summary>The backend of before, for as long as the remote configuration still sends players there.</summary>
    public string OldBackendAddress => Get();
    public string OldBackendAddressDev => Get();

    /// <summary>How many rows of a board the game asks for.</summary>
    public int LeaderboardLimit => int.TryParse(Get(), out var rows) && rows > 0 ? rows : 100;

    /// <summary>Shared with the backend, which recognises the game's requests by it.</summary>
    public string BackendSecret => Get();

    public string GetShopPrefix(string platform) =>
        platform == GeneralUtils.PlatformIOS ? ShopPackageIdPrefixIOS : ShopPackageIdPrefixAndroid;

    private static string Get([CallerMemberName] string name = "") => Settings.Get(name);
}
