using Tests.PopupsTests;

namespace Tests.DiariesTests;

/// <summary>
/// Plays scenarios and compares them with recorded snapshots. After an intended change, replace the snapshot with the new one that the
/// failure message names.
/// </summary>
public sealed partial class SnapshotTests
{
    /// <summary>The names of the scripts beside this file.</summary>
    public static TheoryData<string> ScenarioScriptNames =>
        [.. Directory.EnumerateFiles(SnapshotFolder, "*.play").Select(file => Path.GetFileNameWithoutExtension(file)).Order()];

    private static string SnapshotFolder => Path.Combine(AppContext.BaseDirectory, "Diaries");

    [TheoryWithGameFonts]
    [MemberData(nameof(ScenarioScriptNames))]
    public void EachScriptPlaysAsRecorded(string name)
    {
        using var game = new HeadlessGame();
        game.StartAnalyticsReportJournal();
        var script = new GameScriptRunner(game, TextWriter.Null);
        var parts = File.ReadAllText(Path.Combine(SnapshotFolder, $"{name}.play")).Split("\n# ");
        var commandsBeforeFirstHeading = parts[0];
        script.RunCommands(commandsBeforeFirstHeading);
        // The scripts place the items on the board, so these are the same each time.
        var snapshot = new SnapshotRecorder(game, hasItems: true);
        foreach (var part in parts[1..])
        {
            var endOfHeading = part.IndexOf('\n');
            script.RunCommands(part[endOfHeading..]);
            snapshot.AddEntry(part[..endOfHeading]);
        }
        snapshot.CompareWithRecordedSnapshot(name);
    }

    [TheoryWithGameFonts]
    [InlineData("home")]
    [InlineData("board")]
    public void EachPopupLooksAsRecorded(string screenName)
    {
        using var game = new HeadlessGame(isDeveloper: true);
        game.StartAnalyticsReportJournal();
        var tour = game.StartWithAllFeaturesAndGetPopups(screenName);
        var snapshot = new SnapshotRecorder(game);
        snapshot.AddEntry(screenName);
        foreach (var (name, open) in tour)
        {
            OpenAndClosePopup(() => snapshot.AddEntry(name));
            // The popup must look the same when it opens again.
            OpenAndClosePopup(() =>
            {
                snapshot.AddEntryIfScreenChanged($"{name} again");
                // This popup waits until all others are closed. Some popups return to another popup first.
                PopupManager.OpenWhenIdle<NoticePopup>(popup => popup.Initialize("key_ok", "key_ok", "news"));
                game.PressKey(Key.Escape);
                game.RunFor(1.5f);
                snapshot.AddLine($"then comes {game.PopupName}");
                PopupManager.RemoveFromQueue<NoticePopup>();
            });

            void OpenAndClosePopup(Action describe)
            {
                var counters = GetOrderOfCounters();
                open();
                game.RunFor(2.5f);
                describe();
                HastyInputTests.CloseAllPopupsAndReturnToScreen(game, screenName);
                // Some popups move a counter in front of themselves, and must move it back.
                Assert.True(counters == GetOrderOfCounters(), $"{name} leaves a counter above later popups");
            }
        }
        snapshot.CompareWithRecordedSnapshot($"popups at {screenName}");

        static string GetOrderOfCounters() =>
            string.Join(
                ' ',
                TopBarController
                    .CurrentTopBar!.Node.GetComponentsInChildren<Sorting>()
                    .Select(part => part.Enabled ? $"{part.Node.Name}:{part.Layer}:{part.Order}" : "")
            );
    }
}
