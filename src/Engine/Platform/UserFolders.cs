using System.Runtime;

namespace Engine;

/// <summary>Where the game keeps things on this machine.</summary>
public static class UserFolders
{
    private static readonly string Root = Path.Combine(
        Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.DoNotVerify),
        "RibbonRoom"
    );

    public static string Player => Path.Combine(Root, "player");

    /// <summary>Of a backend that runs here for development.</summary>
    public static string Server => Path.Combine(Root, "server");

    /// <summary>Only what can be made again.</summary>
    public static string Cache => Path.Combine(Root, "cache");

    /// <summary>Holds a data folder until disposed or the process dies; none while somebody else holds it.</summary>
    public static IDisposable? TryClaim(string folder)
    {
        try
        {
            var path = Path.Combine(Directory.CreateDirectory(folder).FullName, "in-use");
            return File.Open(path, FileMode.Create, FileAccess.Write, FileShare.None);
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
        {
            return null;
        }
    }

    /// <summary>Has the runtime note which code this run needs, and compile that of the last run ahead on another core.</summary>
    public static void CompileAhead(string profile)
    {
        ProfileOptimization.SetProfileRoot(Cache);
        ProfileOptimization.StartProfile(profile + ".profile");
    }
}
