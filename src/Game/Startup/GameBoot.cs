using System.Reflection;

namespace RibbonRoom;

/// <summary>Where a host hands over to the game, once the engine is up.</summary>
public static class GameBoot
{
    public const string WindowTitle = "Ribbon Room";
    public const string WindowIcon = "startup/bow";
    private const string OldestSupportedSystems = "Debian 12, Ubuntu 22.04, Fedora 35";

    /// <summary>What packs may bring, and how it is read: no views, settings or balance.</summary>
    public static IReadOnlyDictionary<string, Action<string, string>> PackFileReadersByFolder => PackContentReader.ReadersByFolder;

    /// <summary>
    /// Starts the engine on the player's folder, which is hers until the answer is disposed: two running games would overwrite each
    /// other's saves. When that can't be, a window tells her why, and the answer is nothing.
    /// </summary>
    public static IDisposable? TryStartEngine(AppOptions options)
    {
        var folder = Path.GetFullPath(options.DataFolder);
        IDisposable? claim = null;
        try
        {
            claim = UserFolders.TryLock(folder);
            if (claim == null)
            {
                ShowStartError("key_already_open", folder);
                return null;
            }
            LogFile.Open(folder, options.IsDeveloper);
            App.Start(options);
            App.StartGame = RestartGame;
            return claim;
        }
        catch (UnreadableFileException failure)
        {
            ShowStartError("key_cannot_read", failure.FilePath, failure);
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
        {
            ShowStartError("key_cannot_start", folder, failure);
        }
        claim?.Dispose();
        return null;
    }

    /// <summary>SDL is built for a newer C library than this system has.</summary>
    public static void ShowOldSystemError() => ShowStartError("key_old_system", OldestSupportedSystems);

    // Somebody who started the game from a menu sees no console.
    private static void ShowStartError(string textKey, string textArgument, Exception? reason = null)
    {
        GameWindow.ReadLocale();
        Localizer.Instance.Initialize();
        var text = Localizer.GetText(textKey, textArgument);
        Log.Warning($"{text}\n{reason?.Message}");
        GameWindow.ShowError(WindowTitle, text);
    }

    /// <summary>Content that every start needs, read on another thread while the window opens and shows the publisher's mark.</summary>
    internal static Task ContentPreloading { get; private set; } = Task.CompletedTask;

    /// <summary>All that the game is made of above the engine.</summary>
    internal static Assembly[] GameAssemblies => [typeof(EventBus).Assembly, typeof(GameBoot).Assembly];

    public static void StartGame()
    {
        foreach (var assembly in GameAssemblies)
            Views.AddClasses(assembly);
        Packs.Open(ContentHost.Url, PackFileReadersByFolder);
        App.RunsAtMaxSpeed = true;
        ContentPreloading = App.UsesVirtualTime ? Task.CompletedTask : Task.Run(PreloadContent);
        Scenes.Load(GameScene.GetViewName(GameScene.CompanySplashSceneIndex));
        // No start waits for it. A view that cannot be read says so when it is to open.
        if (!App.UsesVirtualTime)
            ContentPreloading.ContinueWith(static _ => Views.ReadAllFiles(), TaskScheduler.Default);
    }

    /// <summary>As <see cref="StartGame"/>, in a window in which another game was played.</summary>
    internal static void RestartGame()
    {
        ClearLastGameCaches();
        StartGame();
        RestartState.FadeOutLastScreen().FireAndForget();
    }

    /// <summary>What is kept for a whole run was made from the last game's files, or its timers have gone with it.</summary>
    private static void ClearLastGameCaches()
    {
        ConfigEngine.Destroy();
        EventCollectorService.Destroy();
        BoardDataLoader.ClearCache();
        UnavailableFeatureItems.ClearCache();
        SeasonThemes.ClearCache();
        if (RestartState.IsSameSession)
            return;
        RestartState.EndSession();
        MasterApiController.ResetBackend();
    }

    private static void PreloadContent()
    {
        try
        {
            _ = BalanceHandler.StartLoadingBuiltInBalance();
            BoardDataLoader.LoadMainBoard();
            _ = LocalConfigService.Profile;
        }
        catch (Exception failure)
        {
            // Whoever needs it reads it again, and says what is wrong.
            LogManager.LogWarning($"Content cannot be read ahead: {failure.Message}");
        }
    }
}
