using System.Runtime;

namespace Engine;

/// <summary>The folders in which the game saves files on this machine.</summary>
public static class UserFolders
{
    private static readonly string RootFolder = Path.Combine(
        Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.DoNotVerify),
        App.NameWithoutSpace
    );

    public static string PlayerFolder => Path.Combine(RootFolder, "player");

    /// <summary>The data folder of the backend server that developers can run on this machine.</summary>
    public static string ServerFolder => Path.Combine(RootFolder, "server");

    public static string CacheFolder => Path.Combine(RootFolder, "cache");

    /// <summary>Lets the game start faster: the methods that the last run needed are compiled on another core.</summary>
    public static void PrecompileCodeInBackground(string compilationProfileName)
    {
        ProfileOptimization.SetProfileRoot(CacheFolder);
        ProfileOptimization.StartProfile(compilationProfileName + ".profile");
    }
}
