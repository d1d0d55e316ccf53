using Newtonsoft.Json.Linq;

namespace Workbench;

internal static class SaveCorruptionTest
{
    [Command(
        "spoil DIR [--seed 1] [--starts 100] [--together 10] [--one-copy] [--only TEXT]",
        "Spoils the save in that data folder in many ways, starts the game on each, and names those that lose level, coins or gems."
    )]
    public static int Run(CommandArguments arguments)
    {
        var folder = arguments.PositionalWords[0];
        var chance = new Random((int)arguments.GetNumber("--seed", 1));
        var bothCopies = !arguments.HasOption("--one-copy");
        var store = CorruptedSave.ReadStore(folder);
        var now = DateTime.UnixEpoch.AddMilliseconds((long)store[AbsenceTimes.KeyLastKnownGameTime]! + 1000);
        var changes = CorruptedSave
            .GetPossibleChanges(store, chance)
            .Where(change => change.Path.Contains(arguments.GetText("--only") ?? ""))
            .ToArray();
        chance.Shuffle(changes);
        var groups = changes.Chunk((int)arguments.GetNumber("--together", 10)).Take((int)arguments.GetNumber("--starts", 100)).ToList();
        Console.WriteLine($"{changes.Length} changes, {groups.Count} starts");

        var expected = StartWithChanges(folder, now, [], bothCopies);
        Console.WriteLine(expected);
        var faults = 0;
        foreach (var group in groups)
        {
            if (StartWithChanges(folder, now, group, bothCopies) == expected)
                continue;
            foreach (var change in group)
                if (StartWithChanges(folder, now, [change], bothCopies) is var answer && answer != expected)
                    Console.WriteLine($"{++faults}. {change.Path} = {change.Value}: {answer}");
        }
        Console.WriteLine($"{faults} faults");
        return faults == 0 ? 0 : 1;
    }

    /// <summary>What a start does not need may still be in the way of the home screen, or of what others have to say there.</summary>
    private static void VisitHomeScreen(HeadlessGame game)
    {
        for (var moves = 0; moves < 8; moves++, game.RunFor(1))
        {
            if (!game.AcceptsInput)
                continue;
            if (game.PopupName == "none" && game.ScreenName == "board")
                game.Tap("HomeButton");
            else if (game.PopupName != "none")
                game.PressKey(Key.Escape);
        }
    }

    private static string StartWithChanges(string folder, DateTime now, CorruptedSave.Change[] changes, bool bothCopies)
    {
        var copy = Directory.CreateTempSubdirectory("ribbonroom").FullName;
        try
        {
            foreach (var file in Directory.GetFiles(folder))
                File.Copy(file, $"{copy}/{Path.GetFileName(file)}");
            CorruptedSave.ApplyChanges(copy, changes, bothCopies);
            using var game = new HeadlessGame(copy);
            Device.VirtualUtcNow = now;
            game.Start().RunFor(1);
            var purse = string.Join(' ', game.User.Level, game.User.Coin, game.User.Gem);
            VisitHomeScreen(game);
            return purse;
        }
        catch (Exception failure) when (failure is PlayException or NullReferenceException)
        {
            return string.Join('\n', failure.Message.Split('\n').Take(6));
        }
        finally
        {
            Directory.Delete(copy, recursive: true);
        }
    }
}
