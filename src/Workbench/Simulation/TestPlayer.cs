/*
 * Plays with lessons switched on until level 12 is reached, then packs the board entity and writes
 * it over the test player's file in the content folder.
 */
namespace Workbench;

internal static class TestPlayer
{
    private const int Level = 12;

    [Command("test-player", "Makes the player whom the debug panel loads anew: a simulated one at level 12.")]
    public static int Run(Arguments arguments)
    {
        using var game = new HeadlessGame(lessons: true).Start();
        new SimulatedPlayer(game).PlayUntil(() => game.User.Level >= Level);
        game.Step(1);
        var file = Path.Combine(Assets.ContentFolder, SaveCheats.TestPlayerFile);
        // Writing a file does not create its folder, so that must exist first.
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        File.WriteAllText(file, SaveCheats.Pack(game.Master.BoardEntity));
        Console.WriteLine($"{file}: {new FileInfo(file).Length / 1024} kB");
        return 0;
    }
}
