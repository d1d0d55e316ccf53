namespace Workbench;

internal static class Program
{
    private static int Main(string[] args)
    {
        var command = args.Length == 0 ? null : Commands.Find(args[0]);
        if (command is null)
        {
            foreach (var usage in Commands.Usages)
                Console.WriteLine(usage);
            return args.Length == 0 ? 0 : 2;
        }
        Views.AddClassesOf(typeof(BaseSubscriber).Assembly);
        Views.AddClassesOf(typeof(Bench).Assembly);
        return command(new Arguments(args[1..]));
    }
}
