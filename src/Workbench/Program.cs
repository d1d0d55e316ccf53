using System.Text;

namespace Workbench;

internal static class Program
{
    private static int Main(string[] args)
    {
        // What is measured or watched in a window has the game's memory. All else is a fifth faster without.
        if (args is ["bench", ..] || args.Contains("--window"))
            NativeHeap.KeepSmall();
        // Windows would else show a question mark for many a letter of the game's texts.
        Console.OutputEncoding = Encoding.UTF8;
        var command = args.Length == 0 ? null : Commands.Find(args[0]);
        if (command is null)
        {
            foreach (var usage in Commands.Usages)
                Console.WriteLine(usage);
            if (args is [] or [Commands.Help])
                return 0;
            Console.Error.WriteLine($"There is no command {args[0]}");
            return 2;
        }
        HeadlessEngine.AddViewClasses();
        return command(new Arguments(args[1..]));
    }
}
