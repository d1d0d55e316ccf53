namespace VevazAzovaz.Startup;

/// <summary>Where a host hands over to the game, once the engine is up.</summary>
public static class GameBoot
{
    public const string Title = "Ribbon Room";
    public const string Icon = "startup/bow";

    /// <summary>What packs may bring: no views, settings or balance.</summary>
    public static string[] PackFolders { get; } = ["albums", "challenge", "events", "figures", "makeover", "seasons", "texts"];

    /// <summary>Somebody who started the game from a menu sees no console.</summary>
    public static void ExplainWhyItCannotStart(string dataFolder)
    {
        GameWindow.ReadLocale();
        Localizer.Instance.Initialize();
        GameWindow.ShowError(Title, Localizer.Text("key_cannot_start", Path.GetFullPath(dataFolder)));
    }

    /// <summary>Content that every start needs, read on another thread while the window opens and shows the publisher's mark.</summary>
    internal static Task Reading { get; private set; } = Task.CompletedTask;

    public static void Start()
    {
        Views.AddClassesOf(typeof(GameBoot).Assembly);
        Packs.Open(ContentHost.Address, PackFolders);
        App.IsInHurry = true;
        Reading = App.IsVirtual ? Task.CompletedTask : Task.Run(ReadAhead);
        Scenes.Load(GameScene.ViewOf(GameScene.TavrelSplashController));
    }

    private static void ReadAhead()
    {
        try
        {
            _ = VeskBalanceHandler.InitializeDefaultBalanceFeature();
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
