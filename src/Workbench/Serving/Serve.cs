/*
 * Claims a data folder, opens it and serves one town from it through a TownHost. The claim comes
 * first, so a folder held by another server is left unopened and the command returns 1. A port
 * that cannot be opened also gives 1.
 */
using System.Net;

namespace Workbench;

internal static class Serve
{
    private const int Port = 5080;

    [Command(
        "serve [--port 5080] [--folder DIR] [--language en]",
        "One town for several games on this machine: the list, letters and linked accounts. Prints the settings that lead a game there."
    )]
    public static int Run(Arguments arguments)
    {
        var folder = arguments.Text("--folder") ?? UserFolders.Server;
        using var ownership = UserFolders.TryClaim(folder);
        if (ownership is null)
        {
            Console.Error.WriteLine($"Another server holds {folder}.");
            return 1;
        }
        DataFiles.Open(folder);
        LocalizedTexts.Language = arguments.Text("--language") ?? LocalizedTexts.English;
        try
        {
            // Listening begins in the constructor, so the address printed below already accepts
            // connections.
            using var host = new TownHost(LocalServer.OfThisMachine(), (int)arguments.Number("--port", Port));
            Console.WriteLine(
                $"""
                The town is open at {host.Address} and lives in {folder}. Ctrl+C closes it.
                Start each game with a data folder of its own:

                export RIBBONROOM_BackendAddress={host.Address} RIBBONROOM_BackendAddressDev={host.Address}
                dotnet run --project src/Desktop -- --data /tmp/first
                """
            );
            // Returns only when the host no longer listens; until then the claim on the folder
            // stays in force.
            host.Run(Console.WriteLine);
        }
        catch (HttpListenerException failure)
        {
            Console.Error.WriteLine($"The port cannot be opened: {failure.Message}");
            return 1;
        }
        return 0;
    }
}
