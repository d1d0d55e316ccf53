/*
 * Starts the game on copies of a save in which values were changed, and lists the changes that
 * alter the result of the start. Run first starts an unchanged copy and keeps its result as the
 * expected text. It then tries the changes in groups, and repeats the changes of a deviating group
 * one at a time to find the ones at fault. A result is a plain text, either level, coins and gems
 * or the start of an error message, and a simple comparison of these texts decides.
 */
using Newtonsoft.Json.Linq;

namespace Workbench;

internal static class SaveCorruptionTest
{
    [Command(
        "spoil DIR [--seed 1] [--starts 100] [--together 10] [--one-copy] [--only TEXT]",
        "Changes values in a save at random, and starts the game with each change. Lists the changes after which the player loses a level, coins or gems.",
        "DIR  The data folder with the save. It is copied, not changed",
        "--seed 1  The seed for random numbers",
        "--starts 100  The largest number of groups to test",
        "--together 10  The number of changes in a group",
        "--one-copy  Leaves the backup in the save as it is",
        "--only TEXT  Only changes values whose path contains this text"
    )]
    public static int Run(CommandArguments arguments)
    {
        var folder = arguments.PositionalArguments[0];
        var random = new Random((int)arguments.GetOptionNumber("--seed", 1));
        var alsoChangeBackup = !arguments.HasOption("--one-copy");
        var store = SaveCorrupter.ReadSaveFile(folder);
        // The starts share this time, one second after the last time known to the save, so a
        // difference in the result does not come from the clock.
        var now = DateTime.UnixEpoch.AddMilliseconds((long)store[LastSessionTimes.LastKnownGameTimeKey]! + 1000);
        var pathFilter = arguments.FindOptionValue("--only") ?? "";
        var changes = SaveCorrupter.GetCorruptingChanges(store, random).Where(change => change.JsonPath.Contains(pathFilter)).ToArray();
        random.Shuffle(changes);
        // With the defaults at most 100 groups of 10 are tried. Of 2,345 changes, that is the
        // first 1,000 after the shuffle, while the line below prints the full 2,345.
        var groups = changes
            .Chunk((int)arguments.GetOptionNumber("--together", 10))
            .Take((int)arguments.GetOptionNumber("--starts", 100))
            .ToList();
        Console.WriteLine($"{changes.Length} changes, {groups.Count} starts");

        var expected = StartWithChanges([]);
        Console.WriteLine(expected);
        var errorCount = 0;
        // The query is lazy: a group is started when the loop reaches it, so findings appear while
        // later groups are still waiting. A change is counted if it alters the result on its own.
        var changesInHarmfulGroups = groups.Where(group => StartWithChanges(group) != expected).SelectMany(group => group);
        foreach (var change in changesInHarmfulGroups)
        {
            var result = StartWithChanges([change]);
            if (result == expected)
                continue;
            errorCount++;
            Console.WriteLine($"{errorCount}. {change.JsonPath} = {change.NewValue}: {result}");
        }
        Console.WriteLine($"{errorCount} errors");
        return errorCount == 0 ? 0 : 1;

        string StartWithChanges(SaveCorrupter.ValueChange[] changesToTest) =>
            StartWithChangedSaveAndDescribeResult(folder, now, changesToTest, alsoChangeBackup);
    }

    /// <summary>Some corrupted values cause an error only on the home screen or in its popups.</summary>
    private static void VisitHomeScreen(HeadlessGame game)
    {
        // Takes at most one step per second: it closes an open popup first, and leaves the board
        // once none is open. While the game accepts no input it just waits.
        for (var second = 0; second < 8; second++)
        {
            if (game.AcceptsInput && game.PopupName != "none")
                game.PressKey(Key.Escape);
            else if (game.AcceptsInput && game.ScreenName == "board")
                game.Tap("HomeButton");
            game.RunFor(1);
        }
    }

    private static string StartWithChangedSaveAndDescribeResult(
        string folder,
        DateTime now,
        SaveCorrupter.ValueChange[] changes,
        bool alsoChangeBackup
    )
    {
        var copy = Directory.CreateTempSubdirectory("ribbonroom").FullName;
        try
        {
            foreach (var file in Directory.GetFiles(folder))
                File.Copy(file, $"{copy}/{Path.GetFileName(file)}");
            // The changes must be in the copied files before the game is created on that folder.
            SaveCorrupter.ApplyChanges(copy, changes, alsoChangeBackup);
            using var game = new HeadlessGame(copy);
            Device.VirtualUtcNow = now;
            game.Start().RunFor(1);
            // Read before the home screen is visited, so whatever happens there cannot alter the
            // numbers. The visit affects the result only by throwing.
            var levelAndBalances = string.Join(' ', game.User.Level, game.User.Coin, game.User.Gem);
            VisitHomeScreen(game);
            return levelAndBalances;
        }
        catch (Exception failure) when (failure is HeadlessGameException or NullReferenceException)
        {
            // The message becomes the result, cut to six lines, so later lines play no part in the
            // comparison. Other exception types are not caught and end the command.
            return string.Join('\n', failure.Message.Split('\n').Take(6));
        }
        finally
        {
            // The game is disposed when the try block is left, which is before this runs, so the
            // folder is deleted after the game has let go of it.
            Directory.Delete(copy, recursive: true);
        }
    }
}
