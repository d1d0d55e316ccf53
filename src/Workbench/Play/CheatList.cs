namespace Workbench;

internal static class CheatList
{
    [Command(
        "cheats",
        "Lists what the script verb \"cheat\" can do: the debug panel's options by group, and the cheats with their inputs."
    )]
    internal static int Run(Arguments arguments)
    {
        var options = DebugOption.Of(new DebugOptions()).ToList();
        foreach (var group in options.GroupBy(option => option.Mark.Group))
        {
            Console.WriteLine(group.Key);
            foreach (var option in group)
                Console.WriteLine($"    {option}");
        }
        Console.WriteLine(
            $"\n{options.Count} options in {options.DistinctBy(option => option.Mark.Group).Count()} groups. The cheats behind them:"
        );
        foreach (var cheat in Cheat.All)
            Console.WriteLine($"{cheat}\n    {cheat.Mark.Purpose}");
        return 0;
    }
}
