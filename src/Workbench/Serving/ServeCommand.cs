/*
 * Locks a data folder, opens it, sets the language and then serves the folder's data through a
 * LocalServerHost. The exit code is 1 if the folder is locked or the port cannot be opened, and 0
 * once serving has ended.
 */
using System.Net;

namespace Workbench;

internal static class ServeCommand
{
    private const int DefaultPort = 5080;

    [Command(
        "serve [--port 5080] [--folder DIR] [--language en]",
        "One town for several games on this machine: the list, letters and linked accounts. Prints the settings that lead a game there."
    )]
    public static int Run(CommandArguments arguments)
    {
        var folder = arguments.GetText("--folder") ?? UserFolders.Server;
        // Taken before the folder is opened and released last, because the host is declared in the
        // inner block and so is disposed first.
        using var ownership = UserFolders.TryLock(folder);
        if (ownership is null)
        {
            Console.Error.WriteLine($"Another server holds {folder}.");
            return 1;
        }
        DataFiles.Open(folder);
        LocalizedTexts.Language = arguments.GetText("--language") ?? LocalizedTexts.English;
        try
        {
            // Throws HttpListenerException if the port is taken, which the catch below turns into
            // exit code 1.
            using var host = new LocalServerHost(LocalServer.CreateForDataFolder(), (int)arguments.GetNumber("--port", DefaultPort));
            Console.WriteLine(
                $"""
                The town is open at {host.Url} and lives in {folder}. Ctrl+C closes it.
                Start each game with a data folder of its own:

                export RIBBONROOM_BackendAddress={host.Url} RIBBONROOM_BackendAddressDev={host.Url}
                dotnet run --project src/Desktop -- --data /tmp/first
                """
            );
            host.ServeRequests(Console.WriteLine);
        }
        catch (HttpListenerException failure)
        {
            Console.Error.WriteLine($"The port cannot be opened: {failure.Message}");
            return 1;
        }
        return 0;
    }
}
