using System.Runtime.InteropServices;
using VevazAzovaz.Startup;

// Options: --developer (tester rights, debug logs, views that follow their files), --data DIR (where the save lies).
var dataFolder = args.SkipWhile(word => word != "--data").Skip(1).FirstOrDefault() ?? UserFolders.Player;
UserFolders.CompileAhead("game");

// Two running games would overwrite each other's saves.
using var ownership = UserFolders.TryClaim(dataFolder);
if (ownership is null)
{
    Console.Error.WriteLine($"{GameBoot.Title} is already running on {dataFolder}, or cannot write there.");
    GameBoot.ExplainWhyItCannotStart(dataFolder);
    return 1;
}

// A shutdown or Ctrl+C ends the game as the close button does: with the last moves saved.
using var terminate = PosixSignalRegistration.Create(PosixSignal.SIGTERM, QuitInOrder);
using var interrupt = PosixSignalRegistration.Create(PosixSignal.SIGINT, QuitInOrder);

try
{
    App.Start(new AppOptions(dataFolder, Developer: args.Contains("--developer")));
    GameBoot.Start();
    using var window = new GameWindow(GameBoot.Title, GameBoot.Icon);
    Sprite.WarmUp("startup", "ui");
    window.Run();
    App.Close();
    return 0;
}
catch (PlatformNotSupportedException missing)
{
    Console.Error.WriteLine(missing.Message);
    return 1;
}

static void QuitInOrder(PosixSignalContext signal)
{
    signal.Cancel = true;
    App.Quit();
}
