using System.Reflection;
using System.Runtime.CompilerServices;

namespace Tests.StartupTests;

/// <summary>The game often restarts in the same process, for example after four hours without the player.</summary>
public sealed class StateOfPreviousGameTests
{
    /// <summary>Classes and members whose values live as long as the process. The other values of a static class belong to one game.</summary>
    private static readonly HashSet<string> ProcessState =
    [
        // The computer, the window and the test or program that runs the game.
        "AppSettings.SettingOverridesByName",
        "Device",
        "Log.LogWriter",
        "NetworkStateTracker._isTracking",
        "WaylandSurface",
        "App._options",
        "App.RestartCallback",
        "Audio.HasDevice",
        "BackgroundJobs.RunsJobsOnCallingThread",
        "Http.LocalServers",
        "PixelPreloader.IsGameWindowOpen",
        "Font.AllowsSystemFonts",
        // The services of the platform. They stay connected when the game restarts.
        "PlatformServices.Current",
        // The player's files.
        "DataFolderLock",
        "KeyValueStore",
        "KeyValueStoreWriter._lastDiskWriteTime",
        "PlayerDataFiles",
        "QueuedSaveWriter.Instance",
        // The installed content and caches of it.
        "Assets.CachedJsonByName",
        "Assets._builtInFilePaths",
        "Assets.ContentFolder",
        "Assets.CachesParsedJson",
        "CacheFiles._oldFileDeletionStartedFlag",
        "CacheFiles.FilesToAddToBuiltInArchive",
        "CacheFiles.GetFreeDiskBytes",
        "Sprite.SpritesByName",
        "Sprite.CachedSprites",
        "Sprite.TotalCachedByteCount",
        "Sprite._runningRasterJobBatchCount",
        "Sprite._resolutionIncreaseCount",
        "ViewFactory.TypeMetadataTokensByName",
        "ViewFactory.TypesByName",
        "ViewFactory.RegisteredAssemblies",
        "ViewFactory.ThrowsOnMissingContent",
        "ViewFactory._viewFiles",
        "ContentPacks._fileValidatorsByFolder",
        "ContentPacks._diskPathsByContentPath",
        "ContentPacks.ActiveFilesRevision",
        "ContentPacks.EmptyDiskPaths",
        "FigureData.FiguresByFolderAndName",
        "FigureRig.RigsByArt",
        "FigureSnapshots.PngsByFile",
        "Font._areGameFontsMissing",
        "Font.FontsByFile",
        "LocalizedTexts.TextsByContentFolderAndLanguage",
        // What a game passes on to the next one.
        "RestartTransition.Current",
        // These collections are empty as soon as a game has destroyed its nodes.
        "ActiveTweens.AllTweens",
        "ComponentScheduler.ComponentsToStart",
        "Layout.Instances",
        "Node.AliveNodeCount",
        "OverlapTrigger.Instances",
        "OverlapTrigger.TriggerShapes",
        "OverlapTrigger.TriggerShapesInPreviousCheck",
        "ScreenSpaceRoot.Instances",
        "PerGame.All",
    ];

    [Fact]
    public void StaticClassesKeepTheStateOfAGameInAPerGameValue()
    {
        var forgottenFields =
            from assembly in GameBoot.GameAssemblies.Prepend(typeof(Node).Assembly)
            from type in assembly.GetTypes()
            where !type.IsDefined(typeof(CompilerGeneratedAttribute))
            from field in type.GetFields(BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly)
            where !field.IsLiteral && (!field.IsInitOnly || IsMutableCollection(field.FieldType))
            // The compiler names the field of a property "<Property>k__BackingField".
            let name = $"{type.Name}.{field.Name.TrimStart('<').Split('>')[0]}"
            where !ProcessState.Contains(type.Name) && !ProcessState.Contains(name)
            select name;

        Assert.Empty(forgottenFields);
    }

    // Dictionaries with types as their keys are caches that stay valid.
    private static bool IsMutableCollection(Type type) =>
        type
            is {
                IsInterface: false,
                Namespace: "System.Collections.Generic" or "System.Collections.Concurrent",
                GenericTypeArguments: [var firstArgument, ..]
            }
        && firstArgument != typeof(Type);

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
