using System.Reflection;

namespace RibbonRoom;

/// <summary>Starts the game for a host program once the engine is running.</summary>
public static class GameBoot
{
    public const string WindowIconName = "startup/bow";
    private const string OldestSupportedLinuxVersions = "Debian 12, Ubuntu 22.04, Fedora 35";

    /// <summary>
    /// The functions that read the files in a content pack, by folder. Packs can't contain views, settings or balance values.
    /// </summary>
    public static IReadOnlyDictionary<string, Action<string, string>> ContentPackFileReadersByFolder =>
        ContentPackFileFormats.FileValidatorsByFolder;

    /// <summary>
    /// Locks the data folder until the returned object is disposed, because two running games would overwrite each other's saves. If the
    /// start fails, shows the reason and returns null.
    /// </summary>
    public static IDisposable? TryStartEngine(AppStartOptions options)
    {
        var folder = Path.GetFullPath(options.DataFolder);
        IDisposable? folderLock = null;
        try
        {
            folderLock = DataFolderLock.TryLock(folder);
            if (folderLock == null)
            {
                ShowStartError("key_already_open", folder);
                return null;
            }
            LogFile.Open(folder, options.IsDeveloperMode);
            App.Start(options);
            App.RestartCallback = RestartGame;
            return folderLock;
        }
        catch (UnreadableFileException failure)
        {
            ShowStartError("key_cannot_read", failure.FilePath, failure);
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
        {
            ShowStartError("key_cannot_start", folder, failure);
        }
        folderLock?.Dispose();
        return null;
    }

    /// <summary>Shows an error because the system's C library is too old for SDL, the library that opens the game's window.</summary>
    public static void ShowLinuxTooOldError() => ShowStartError("key_old_system", OldestSupportedLinuxVersions);

    // Shows the error in a window, because players who start the game from a menu see no console.
    private static void ShowStartError(string textKey, string textArgument, Exception? reason = null)
    {
        GameWindow.SetLocaleFromSystem();
        Localizer.Instance.Initialize();
        var text = Localizer.GetText(textKey, textArgument);
        Log.Warning($"{text}\n{reason?.Message}");
        GameWindow.ShowError(App.Name, text);
    }

    private static readonly PerGame<Task> ContentPreloadTaskOfGame = new(static () => Task.CompletedTask);

    /// <summary>
    /// Loads the content that every start needs. The task runs on another thread while the window opens and shows the publisher's logo.
    /// </summary>
    internal static Task ContentPreloadTask
    {
        get => ContentPreloadTaskOfGame.Value;
        private set => ContentPreloadTaskOfGame.Value = value;
    }

    /// <summary>The assemblies of the game, without the engine.</summary>
    internal static Assembly[] GameAssemblies => [typeof(EventBus).Assembly, typeof(CurrentGame).Assembly, typeof(GameBoot).Assembly];

    public static void StartGame()
    {
        Installation.TakesRealMoney = PlatformServices.Current.PaymentStoreFactory != null;
        foreach (var assembly in GameAssemblies)
            ViewFactory.RegisterClassesForViews(assembly);
        ContentPacks.Initialize(ContentPackUrl.Url, ContentPackFileReadersByFolder);
        App.RunsAtMaxSpeed = true;
        ContentPreloadTask = App.UsesVirtualTime ? Task.CompletedTask : Task.Run(PreloadContent);
        SceneLoader.Load(GameScenes.GetViewName(GameScenes.CompanySplashSceneIndex));
        // Startup does not wait for the views. A view that can't be read logs an error when it is opened.
        if (!App.UsesVirtualTime)
            ContentPreloadTask.ContinueWith(static _ => ViewFactory.PreloadAllFiles(), TaskScheduler.Default);
    }

    /// <summary>Like <see cref="StartGame"/>, but starts the game again in the same window.</summary>
    internal static void RestartGame()
    {
        // The final reports of the previous game still belonged to its program session.
        if (!RestartTransition.Current.IsProgramSessionContinued)
            RestartTransition.Current.EndProgramSession();
        CurrentGame.ProgramSession.StartPlayerSessionOfNextPlayer();
        StartGame();
        RestartTransition.Current.FadeOutScreenshotAfterRestart().FireAndForget();
    }

    private static void PreloadContent()
    {
        try
        {
            _ = BalanceLoader.BuiltInBalanceLoadTask;
            _ = AllRemoteFeatures.DefaultConfigDefinitions;
            BoardDataLoader.LoadMainBoard();
            _ = LocalConfigService.Profile;
        }
        catch (Exception failure)
        {
            // Logs only a warning, because the code that needs this content reads it again and then reports the error.
            LogManager.LogWarning($"Content cannot be read ahead: {failure.Message}");
        }
    }
}
