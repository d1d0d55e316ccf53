using System.Text;

namespace Workbench;

internal static class Program
{
    private static int Main(string[] args)
    {
        // What is measured or watched in a window has the game's memory. All else is a fifth faster without.
        if (args is ["bench", ..] || args.Contains("--window"))
            NativeHeap.LimitMemoryUse();
        // Windows would else show a question mark for many a letter of the game's texts.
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
