namespace Workbench;

/// <summary>
/// Reading SVG takes most of a first start. Publishing plays one beforehand and lays all that it drew beside the art, with
/// all other pictures: no popup is to stall the game when it first opens.
/// </summary>
internal static class DrawingCacheBuilder
{
    [Command("drawings FILE", "Plays a first start and keeps what it drew in one file; \"dotnet publish\" calls it")]
    public static int Run(Arguments arguments)
    {
        Write(arguments.Plain[0]);
        return 0;
    }

    public static void Write(string path)
    {
        CacheFiles.Used = new();
        // Figures are drawn part by part, as they are seen.
        Sprite.Read([.. Folders(Assets.ArtFolder).Where(folder => !folder.StartsWith("figures") && !folder.StartsWith("node_modules"))]);
        using (var novice = new HeadlessGame(lessons: true))
        {
            GameBoot.Start();
            Watch(novice, 20);
        }
        using (var game = new HeadlessGame().Start())
        {
            Watch(game, 1);
            SceneController.Instance!.ScreenNavigator.OpenMetaScreen();
            Watch(game, 3);
            PopupManager.Open<AvatarPopup>(popup => popup.Initialize());
            Watch(game, 1);
        }
        CacheArchive.Write(path, CacheFiles.Used);
        CacheFiles.Used = null;
    }

    private static IEnumerable<string> Folders(string root) =>
        Directory.EnumerateDirectories(root, "*", SearchOption.AllDirectories).Select(folder => Path.GetRelativePath(root, folder));

    private static void Watch(HeadlessEngine game, int seconds)
    {
        for (var i = 0; i < 4 * seconds; i++)
        {
            game.Step(0.25f);
            Renderer.Capture(0.3f).Dispose();
        }
    }
}
