/*
 * Prints the debug panel's options under their group names, then a line with the totals, then the
 * cheats with their descriptions.
 */
namespace Workbench;

internal static class CheatList
{
    [Command("cheats", "Lists what the script command \"cheat\" can do: the options of the debug panel, and the cheats with their inputs.")]
    internal static int Run(CommandArguments arguments)
    {
        var options = DebugOption.FindOptions(new DebugOptions()).ToList();
        // GroupBy also brings together options of one group that are not neighbours, and keeps the
        // groups in the order in which they first appear.
        foreach (var group in options.GroupBy(option => option.Attribute.Group))
        {
            Console.WriteLine(group.Key);
            foreach (var option in group)
                Console.WriteLine($"    {option}");
        }
        Console.WriteLine(
            $"\n{options.Count} options in {options.DistinctBy(option => option.Attribute.Group).Count()} groups. The cheats behind them:"
        );
        foreach (var cheat in Cheat.AllCheats)
            Console.WriteLine($"{cheat}\n    {cheat.Attribute.Description}");
        return 0;
    }
}
