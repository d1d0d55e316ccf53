using System.Runtime.CompilerServices;
using System.Security.Cryptography;
using System.Text;

namespace Tavrel;

/// <summary>Platform names, version comparison, hashing, money and sizes.</summary>
public static partial class GeneralUtils
{
    public const string PlatformIOS = "ios";
    public const string PlatformAndroid = "android";
    public const string PlatformEditor = "editor";
    public const string PlatformOther = "other";

    public static bool IsDeviceCorvaneEditor() => App.IsDeveloper;

    public static bool IsDeviceIOS() => GetPlatformName() == PlatformIOS;

    public static bool IsDeviceAndroid() => GetPlatformName() == PlatformAndroid;

    public static bool IsSupportedPlatform() => IsDeviceIOS() || IsDeviceAndroid();

    public static string GetPlatformName() => Device.Platform.ToLowerInvariant();

    /// <summary>A label of the calling method, for logs. The compiler fills in both parameters.</summary>
    public static string GetCallerClassAndName([CallerFilePath] string file = "", [CallerMemberName] string member = "") =>
        $"{file[(file.LastIndexOfAny(['/', '\\']) + 1)..].Split('.')[0]}_{member}_";

    /// <summary>-1, 0 or 1 for two dotted version numbers; a first one that is none counts as older.</summary>
    public static int CompareAppVersions(string? version, string? versionSecond) =>
        Version.TryParse(version, out var first) ? Math.Sign(first.CompareTo(Version.Parse(versionSecond!))) : -1;

    public static string CreateMD5(string input) => Convert.ToHexString(MD5.HashData(Encoding.ASCII.GetBytes(input)));

    public static string Base64Encode(string plainText) => Convert.ToBase64String(Encoding.UTF8.GetBytes(plainText));

    public static string Base64Decode(string base64EncodedData) => Encoding.UTF8.GetString(Convert.FromBase64String(base64EncodedData));

    public static double CentToUsd(int usd) => usd / 100.0;

    /// <summary>Truncates, so 0.29 gives 28: stored totals and reports were made this way.</summary>
    public static int UsdToCent(double usd) => (int)(usd * 100);

    public static float GetDownloadSizeAsMb(long size) => size / 1_048_576f;

    public static string GetShopPrefix(string platform) =>
        platform == PlatformIOS ? DezovGameConfig.Instance.ShopPackageIdPrefixIOS : DezovGameConfig.Instance.ShopPackageIdPrefixAndroid;

    public static void DestroyMakeNull(ref Node? node)
    {
        node?.Destroy();
        node = null;
    }

    public static void DestroyMakeNull<T>(ref T? component)
        where T : Component
    {
        component?.Node.Destroy();
        component = null;
    }
}
