using System.Runtime.CompilerServices;
using System.Security.Cryptography;
using System.Text;

namespace Groundwork;

/// <summary>Platform names, version comparison, hashing, money and sizes.</summary>
public static class GeneralUtils
{
    public const string PlatformIOS = "ios";
    public const string PlatformAndroid = "android";

    public static bool IsDeviceIOS() => GetPlatformName() == PlatformIOS;

    public static string GetPlatformName() => Device.Platform.ToLowerInvariant();

    /// <summary>-1, 0 or 1 for two dotted version numbers; a first one that is none counts as older.</summary>
    public static int CompareAppVersions(string? version, string? versionSecond) =>
        Version.TryParse(version, out var first) ? Math.Sign(first.CompareTo(Version.Parse(versionSecond!))) : -1;

    public static string CreateMD5(string input) => Convert.ToHexString(MD5.HashData(Encoding.ASCII.GetBytes(input)));

    /// <summary>Truncates, so 0.29 gives 28: stored totals and reports were made this way.</summary>
    public static int UsdToCent(double usd) => (int)(usd * 100);

    public static float BytesToMegabytes(long size) => size / 1_048_576f;

    public static void DestroyAndSetNull<T>(ref T? component)
        where T : Component
    {
        component?.Node.Destroy();
        component = null;
    }
}
