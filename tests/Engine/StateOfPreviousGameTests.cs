using System.Reflection;
using System.Runtime.CompilerServices;

namespace Tests.EngineTests;

/// <summary>The game often restarts in the same process, for example after four hours without the player.</summary>
public sealed class StateOfPreviousGameTests
{
    /// <summary>Classes and members whose values live as long as the process. The other values of a static class belong to one game.</summary>
    private static readonly HashSet<string> ProcessState =
    [
        // The computer, the window and the test or program that runs the game.
        "Device",
        "Log",
        "NetworkStateTracker",
        "WaylandSurface",
        "App._options",
        "App.RestartCallback",
        "Installation.TakesRealMoney",
        "Audio.HasDevice",
        "BackgroundJobs.RunsJobsOnCallingThread",
        "PixelPreloader.IsGameWindowOpen",
        "Font.AllowsSystemFonts",
        // The player's files.
        "DataFolderLock",
        "KeyValueStore",
        "KeyValueStoreWriter",
        "PlayerDataFiles",
        "QueuedSaveWriter",
        // The installed content and caches of it.
        "AnimationPresetLibrary",
        "Assets",
        "CacheFiles",
        "Sprite",
        "ViewFactory",
        "BalanceLoader._builtInBalanceLoadTask",
        "ContentPacks._fileValidatorsByFolder",
        "ContentPacks._diskPathsByContentPath",
        "ContentPacks.ActiveFilesRevision",
        "Font._areGameFontsMissing",
        "Node.AliveNodeCount",
    ];

    [Fact]
    public void StaticClassesKeepTheStateOfAGameInAPerGameValue()
    {
        var forgottenFields =
            from assembly in new[] { typeof(Node).Assembly, typeof(EventBus).Assembly, typeof(CurrentGame).Assembly }
            from type in assembly.GetTypes()
            where !type.IsDefined(typeof(CompilerGeneratedAttribute))
            from field in type.GetFields(BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly)
            where field is { IsInitOnly: false, IsLiteral: false }
            // The compiler names the field of a property "<Property>k__BackingField".
            let name = $"{type.Name}.{field.Name.TrimStart('<').Split('>')[0]}"
            where !ProcessState.Contains(type.Name) && !ProcessState.Contains(name)
            select name;

        Assert.Empty(forgottenFields);
    }

    [Fact]
    public void AKeyThatWasPressedBeforeARestartDoesNotReachTheNewGame()
    {
        using var game = new HeadlessGame().Start();
        var hasNewGameReceivedKey = false;
        game.FrameCompleted += () => hasNewGameReceivedKey |= Keyboard.WasPressed(Key.F3) || Keyboard.TypedText != "";

        App.RequestRestart();
        Keyboard.QueueInput(Key.F3);
        Keyboard.QueueInput("text");
        game.RunFrames(2);

        Assert.False(hasNewGameReceivedKey);
    }
}
