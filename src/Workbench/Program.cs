using System.Text;

namespace Workbench;

internal static class Program
{
    private static int Main(string[] args)
    {
        // The published game also limits its memory. Other commands run a fifth faster without the limit.
        if (args is ["bench", ..] || args.Contains("--window"))
            NativeHeap.LimitMemoryUse();
        // Without UTF-8, Windows prints question marks for many letters.
        Console.OutputEncoding = Encoding.UTF8;
        HeadlessGame.RegisterViewClasses();
        return DevCommandLine.Run(args);
    }
}
