namespace VevazAzovaz.Startup;

/// <summary>Where a host hands over to the game, once the engine is up.</summary>
public static class GameBoot
{
    public const string Title = "Ribbon Room";
    public const string Icon = "startup/bow";

    public static void Start()
    {
        Views.AddClassesOf(typeof(GameBoot).Assembly);
        Scenes.Load(GameScene.ViewOf(GameScene.TavrelSplashController));
    }
}
