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

    public static void Start()
    {
        Views.AddClassesOf(typeof(GameBoot).Assembly);
        Packs.Open(ContentHost.Address, PackFolders);
        Scenes.Load(GameScene.ViewOf(GameScene.TavrelSplashController));
    }
}
