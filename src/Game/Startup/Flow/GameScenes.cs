/*
 * Ties the scene indexes to the view names that SceneLoader loads.
 */
namespace RibbonRoom;

public static class GameScenes
{
    public const int CompanySplashSceneIndex = 0;
    public const int SplashSceneIndex = 1;
    public const int MainSceneIndex = 2;
    public const int EventSceneIndex = 3;
    public const int QuitSceneIndex = 4;

    /// <summary>
    /// The order must match the constants: index 2 gives "MainScene". An index outside 0 to 4
    /// throws in GetViewName.
    /// </summary>
    private static readonly string[] SceneViewNames = ["CompanySplashScene", "SplashScene", "MainScene", "EventScene", "QuitScene"];

    public static string GetViewName(int sceneIndex) => SceneViewNames[sceneIndex];

    /// <summary>Replaces the current scene in the next frame.</summary>
    public static Task LoadScene(int sceneIndex) => SceneLoader.LoadInNextFrame(GetViewName(sceneIndex));
}
