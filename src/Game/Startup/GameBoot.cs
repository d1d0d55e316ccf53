using System.Reflection;

namespace RibbonRoom;

/// <summary>Where a host hands over to the game, once the engine is up.</summary>
public static class GameBoot
{
    public const string Title = "Ribbon Room";
    public const string Icon = "startup/bow";
    private const string OldestSystems = "Debian 12, Ubuntu 22.04, Fedora 35";

    /// <summary>What packs may bring, and how it is read: no views, settings or balance.</summary>
    public static IReadOnlyDictionary<string, Action<string, string>> PackFolders => PackContentReader.Readers;

    /// <summary>
    /// Starts the engine on the player's folder, which is hers until the answer is disposed: two running games would overwrite each
    /// other's saves. When that can't be, a window tells her why, and the answer is nothing.
    /// </summary>
    public static IDisposable? TryOpen(AppOptions options)
    {
        var folder = Path.GetFullPath(options.DataFolder);
        IDisposable? claim = null;
        try
        {
            claim = UserFolders.TryClaim(folder);
            if (claim == null)
            {
                Refuse("key_already_open", folder);
                return null;
            }
            LogFile.Open(folder, options.Developer);
            App.Start(options);
            App.Boot = StartAnew;
            return claim;
        }
        catch (UnreadableFileException failure)
        {
            Refuse("key_cannot_read", failure.FilePath, failure);
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
        {
            Refuse("key_cannot_start", folder, failure);
        }
        claim?.Dispose();
        return null;
    }

    /// <summary>SDL is built for a newer C library than this system has.</summary>
    public static void RefuseOldSystem() => Refuse("key_old_system", OldestSystems);

    // Somebody who started the game from a menu sees no console.
    private static void Refuse(string key, string place, Exception? reason = null)
    {
        GameWindow.ReadLocale();
        Localizer.Instance.Initialize();
        var text = Localizer.Text(key, place);
        Log.Warning($"{text}\n{reason?.Message}");
        GameWindow.ShowError(Title, text);
    }

    /// <summary>Content that every start needs, read on another thread while the window opens and shows the publisher's mark.</summary>
    internal static Task Reading { get; private set; } = Task.CompletedTask;

    /// <summary>All that the game is made of above the engine.</summary>
    internal static Assembly[] Assemblies => [typeof(EventBus).Assembly, typeof(GameBoot).Assembly];

    public static void Start()
    {
        foreach (var assembly in Assemblies)
            Views.AddClassesOf(assembly);
        Packs.Open(ContentHost.Address, PackFolders);
        App.IsInHurry = true;
        Reading = App.IsVirtual ? Task.CompletedTask : Task.Run(ReadAhead);
        Scenes.Load(GameScene.ViewOf(GameScene.CompanySplashController));
        // No start waits for it. A view that cannot be read says so when it is to open.
        if (!App.IsVirtual)
            Reading.ContinueWith(static _ => Views.Read(), TaskScheduler.Default);
    }

    /// <summary>As <see cref="Start"/>, in a window in which another game was played.</summary>
    internal static void StartAnew()
    {
        ForgetLastGame();
        Start();
        RestartState.Fade().Forget();
    }

    /// <summary>What is kept for a whole run was made from the last game's files, or its timers have gone with it.</summary>
    private static void ForgetLastGame()
    {
        ConfigEngine.Destroy();
        EventCollectorService.Destroy();
        BoardDataLoader.Forget();
        UnavailableFeatureItems.Forget();
        SeasonThemes.Forget();
        if (RestartState.IsSameSession)
            return;
        RestartState.EndSession();
        MasterApiController.Forget();
    }

    private static void ReadAhead()
    {
        try
        {
            _ = BalanceHandler.InitializeDefaultBalanceFeature();
            BoardDataLoader.LoadMainBoard();
            _ = LocalConfigService.Pack;
        }
        catch (Exception failure)
        {
            // Whoever needs it reads it again, and says what is wrong.
            LogManager.LogWarning($"Content cannot be read ahead: {failure.Message}");
        }
    }
}
