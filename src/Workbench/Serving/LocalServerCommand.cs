/*
 * Runs a local server in the foreground until its host stops listening. The folder is locked
 * before it is opened for writing, and it is set before the server is created. A folder in use or
 * a port that cannot be opened ends the command with 1, otherwise it returns 0.
 */
using System.Net;

namespace Workbench;

internal static class LocalServerCommand
{
    private const int DefaultPort = 5080;

    [Command(
        "serve [--port 5080] [--folder DIR] [--language en]",
        "Runs a local server for several games on this machine, with a shared leaderboard, mail and linked accounts. Prints the settings that connect a game to it.",
        "--port 5080  The port of the server",
        "--folder DIR  The folder with the data of the server; otherwise that of the user",
        "--language en  The language of the mail"
    )]
    public static int Run(CommandArguments arguments)
    {
        var folder = arguments.FindOptionValue("--folder") ?? UserFolders.ServerFolder;
        // Held until the method returns, after the host has been closed. A second server with the
        // same folder gets null.
        using var ownership = DataFolderLock.TryLock(folder);
        if (ownership is null)
        {
            Console.Error.WriteLine($"Another server already uses {folder}. Choose a different one with --folder.");
            return 1;
        }
        PlayerDataFiles.SetFolderAndAllowWriting(folder);
        LocalizedTexts.CurrentLanguage = arguments.FindOptionValue("--language") ?? LocalizedTexts.EnglishLanguageCode;
        try
        {
            // The constructor already starts listening, so a port in use throws here, before any
            // settings are printed.
            using var host = new LocalServerHost(LocalServer.CreateForDataFolder(), (int)arguments.GetOptionNumber("--port", DefaultPort));
            Console.WriteLine(
                $"""
                The server runs at {host.Url} and stores its data in {folder}. Press Ctrl+C to stop it.
                Start each game with its own data folder:

                export RIBBONROOM_BackendAddress={host.Url} RIBBONROOM_BackendAddressDev={host.Url}
                dotnet run --project src/Desktop -- --data /tmp/first
                """
            );
            // Blocks this thread; each request adds a line to the console.
            host.ServeRequests(Console.WriteLine);
        }
        catch (HttpListenerException failure)
        {
            Console.Error.WriteLine($"The port cannot be opened. Choose a different one with --port. {failure.Message}");
            return 1;
        }
        return 0;
    }
}
