using System.Runtime.CompilerServices;
using System.Security.Cryptography;
using System.Text;

namespace Groundwork;

/// <summary>Methods for platform names, versions, hashes, money and file sizes.</summary>
public static class GeneralUtils
{
    public const string IosPlatformName = "ios";
    public const string AndroidPlatformName = "android";

    public static bool IsDeviceIOS() => GetPlatformName() == IosPlatformName;

    public static string GetPlatformName() => Device.PlatformForConfigRules.ToLowerInvariant();

    /// <summary>Returns -1, 0 or 1, like a comparison of two version numbers. If the first one is invalid, it counts as older.</summary>
    public static int CompareAppVersions(string? first, string? second) =>
        Version.TryParse(first, out var firstVersion) ? Math.Sign(firstVersion.CompareTo(Version.Parse(second!))) : -1;

    public static string ComputeMd5Hash(string input) => Convert.ToHexString(MD5.HashData(Encoding.ASCII.GetBytes(input)));

    /// <summary>
    /// Converts dollars to cents. Due to float errors, 0.29 gives 28. This must not change, because saved totals use the same conversion.
    /// </summary>
    public static int UsdToCents(double usd) => (int)(usd * 100);

    public static float BytesToMegabytes(long byteCount) => byteCount / 1_048_576f;

    public static void DestroyNodeAndClearReference<T>(ref T? component)
        where T : Component
    {
        component?.Node.Destroy();
        component = null;
    }
}
