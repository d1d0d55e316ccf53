namespace Workbench;

internal static class CheatList
{
    [Command("cheats", "Lists what the script verb \"cheat\" can call, with the inputs and their defaults.")]
    internal static int Run(Arguments arguments)
    {
        foreach (var cheat in Cheat.All)
            Console.WriteLine($"{cheat}\n    {cheat.Mark.Purpose}");
        return 0;
    }
}
