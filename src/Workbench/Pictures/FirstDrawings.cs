namespace Workbench;

/// <summary>
/// Reading SVG takes most of a first start. Publishing plays one beforehand and lays all that it drew beside the art.
/// </summary>
internal static class FirstDrawings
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
        Sprite.Read("startup", "ui", "items");
        using (var novice = new PlayedGame(lessons: true))
        {
            GameBoot.Start();
            Watch(novice, 20);
        }
        using (var game = new PlayedGame().Start())
        {
            Watch(game, 1);
            SceneController.Instance!.ScreenNavigator.OpenMetaScreen();
            Watch(game, 3);
        }
        CacheArchive.Write(path, CacheFiles.Used);
        CacheFiles.Used = null;
    }

    private static void Watch(Bench game, int seconds)
    {
        for (var i = 0; i < 4 * seconds; i++)
        {
            game.Step(0.25f);
            Renderer.Capture(0.3f).Dispose();
        }
    }
}
