/*
 * Plays with tutorials switched on until level 12 is reached, then compresses the player's save
 * and writes it over the test player's file in the content folder.
 */
namespace Workbench;

internal static class TestPlayerCreator
{
    private const int TargetPlayerLevel = 12;

    [Command("test-player", "Creates the test player again that the debug panel can load: a simulated one at level 12.")]
    public static int Run(CommandArguments arguments)
    {
        using var game = new HeadlessGame(hasTutorials: true).Start();
        new SimulatedPlayer(game).PlayUntil(() => game.User.Level >= TargetPlayerLevel);
        game.RunFor(1);
        var file = Path.Combine(Assets.ContentFolder, SaveCheats.TestPlayerSavePath);
        // Creates missing folders, since writing the file would fail without them.
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        File.WriteAllText(file, SaveCheats.CompressSave(game.GameRoot.PlayerSave));
        // Whole kilobytes, rounded down: 2047 bytes print as 1 kB.
        Console.WriteLine($"{file}: {new FileInfo(file).Length / 1024} kB");
        return 0;
    }
}
