namespace VevazAzovaz.Startup;

/// <summary>The scenes, by the index they are loaded with.</summary>
public static class GameScene
{
    public const int TavrelSplashController = 0;
    public const int SplashSceneIndex = 1;
    public const int MainSceneIndex = 2;
    public const int EventSceneIndex = 3;
    public const int QuitSceneIndex = 4;
}

/// <summary>What a scene load carries.</summary>
public sealed partial class SceneData
{
    public int SceneIndex;

    /// <summary>The board event of an event scene, 1 or more; otherwise 0 or -1.</summary>
    public int EventIndex;

    public int PreviousSceneIndex;

    /// <summary>The event index of the scene that was left.</summary>
    public int PreviousSceneData;

    public bool IsAppRestart;

    /// <summary>In percent.</summary>
    public int LoadingProgress;
}
