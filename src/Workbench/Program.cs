using System.Text;

namespace Workbench;

internal static class Program
{
    private static int Main(string[] args)
    {
        // Benchmarks and windows use as little memory as the game. All other commands run a fifth faster without the limit.
        if (args is ["bench", ..] || args.Contains("--window"))
            NativeHeap.LimitMemoryUse();
        // Without UTF-8, Windows prints question marks for many letters.
        Console.OutputEncoding = Encoding.UTF8;
        var command = args.Length == 0 ? null : Commands.FindCommand(args[0]);
        if (command is null)
        {
            foreach (var usage in Commands.UsageTexts)
                Console.WriteLine(usage);
            if (args is [] or [Commands.HelpOption])
                return 0;
            Console.Error.WriteLine($"There is no command {args[0]}");
            return 2;
        }
        HeadlessEngine.RegisterViewClasses();
        return command(new CommandArguments(args[1..]));
    }
}
