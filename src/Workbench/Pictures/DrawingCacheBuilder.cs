namespace Workbench;

/// <summary>
/// Builds a cache of drawn SVG files, because reading SVG takes most of the first start. The cache contains all pictures, so that no popup
/// opens slowly.
/// </summary>
internal static class DrawingCacheBuilder
{
    [Command(
        "drawings FILE",
        "Starts a new game and saves the drawings that it rendered, so that the first start of a player is fast. \"dotnet publish\" calls this.",
        "FILE  The cache file to write"
    )]
    public static int Run(CommandArguments arguments)
    {
        BuildCache(arguments.PositionalArguments[0]);
        return 0;
    }

    public static void BuildCache(string path)
    {
        CacheFiles.FilesToAddToBuiltInArchive = new();
        // Figures are not loaded here. The game caches their parts when it draws them below.
        Sprite.Preload([
            .. GetRelativeSubfolders(Assets.ArtFolder).Where(folder => !folder.StartsWith("figures") && !folder.StartsWith("node_modules")),
        ]);
        PlayAndDrawFirstTutorials();
        DrawMainScreensAndAvatars();
        CacheArchive.Write(path, CacheFiles.FilesToAddToBuiltInArchive);
        CacheFiles.FilesToAddToBuiltInArchive = null;
    }

    private static void PlayAndDrawFirstTutorials()
    {
        using var game = new HeadlessGame(hasTutorials: true);
        GameBoot.StartGame();
        RunGameAndDraw(game, seconds: 20);
    }

    private static void DrawMainScreensAndAvatars()
    {
        using var game = new HeadlessGame().Start();
        RunGameAndDraw(game, seconds: 1);
        BoardSceneController.Instance!.ScreenNavigator.OpenMetaScreen();
        RunGameAndDraw(game, seconds: 3);
        PopupManager.Open<PlayerProfilePopup>(popup => popup.Initialize());
        RunGameAndDraw(game, seconds: 1);
    }

    private static IEnumerable<string> GetRelativeSubfolders(string root) =>
        Directory.EnumerateDirectories(root, "*", SearchOption.AllDirectories).Select(folder => Path.GetRelativePath(root, folder));

    private static void RunGameAndDraw(HeadlessGame game, int seconds)
    {
        for (var i = 0; i < 4 * seconds; i++)
        {
            game.RunFor(0.25f);
            Renderer.CaptureImage(0.3f).Dispose();
        }
    }
}
