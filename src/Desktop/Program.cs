using System.Runtime.InteropServices;
using RibbonRoom;

NativeHeap.LimitMemoryUse();

// Options: --developer (tester rights, debug logs, views that follow their files), --data DIR (where the save lies).
var dataFolder = args.SkipWhile(word => word != "--data").Skip(1).FirstOrDefault() ?? UserFolders.Player;
UserFolders.PrecompileInBackground("game");

using var ownership = GameBoot.TryStartEngine(new AppOptions(dataFolder, IsDeveloper: args.Contains("--developer")));
if (ownership is null)
    return 1;

// A shutdown, Ctrl+C or a closed terminal ends the game as the close button does: with the last moves saved.
using var terminate = PosixSignalRegistration.Create(PosixSignal.SIGTERM, QuitInOrder);
using var hangUp = PosixSignalRegistration.Create(PosixSignal.SIGHUP, QuitInOrder);
using var interrupt = PosixSignalRegistration.Create(PosixSignal.SIGINT, QuitInOrder);

try
{
    GameBoot.StartGame();
    using var window = new GameWindow(GameBoot.WindowTitle, GameBoot.WindowIcon);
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
    GameBoot.ShowOldSystemError();
    return 1;
}

static void QuitInOrder(PosixSignalContext signal)
{
    signal.Cancel = true;
    App.RequestQuit();
}
