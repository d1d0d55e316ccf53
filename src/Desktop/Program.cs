using System.Runtime.InteropServices;
using RibbonRoom;

NativeHeap.LimitMemoryUse();

// Options: --developer (cheats, debug logs, and views that reload when their files change) and --data DIR (the folder of the save).
var dataFolder = args.SkipWhile(word => word != "--data").Skip(1).FirstOrDefault() ?? UserFolders.PlayerFolder;
UserFolders.PrecompileCodeInBackground("game");

using var ownership = GameBoot.TryStartEngine(new AppStartOptions(dataFolder, IsDeveloperMode: args.Contains("--developer")));
if (ownership is null)
    return 1;

// Ends the game normally on shutdown signals and Ctrl+C, so that the last moves are saved.
using var terminate = PosixSignalRegistration.Create(PosixSignal.SIGTERM, QuitInOrder);
using var hangUp = PosixSignalRegistration.Create(PosixSignal.SIGHUP, QuitInOrder);
using var interrupt = PosixSignalRegistration.Create(PosixSignal.SIGINT, QuitInOrder);

try
{
    GameBoot.StartGame();
    using var window = new GameWindow(App.Name, GameBoot.WindowIconName);
    Sprite.PreloadInBackground("startup", "ui");
    window.RunUntilClosed();
    App.Close();
    return 0;
}
catch (PlatformNotSupportedException missing)
{
    Console.Error.WriteLine(missing.Message);
    return 1;
}
catch (DllNotFoundException missing) when (missing.Message.Contains("GLIBC_"))
{
    GameBoot.ShowLinuxTooOldError();
    return 1;
}

static void QuitInOrder(PosixSignalContext signal)
{
    signal.Cancel = true;
    App.RequestQuit();
}
