using Tests.DiariesTests;

namespace Tests.FeaturesTests;

/// <summary>Plays a scenario and records in a snapshot what the player sees and hears, and what was saved.</summary>
internal sealed class FeatureScenario(HeadlessGame game, bool hasClips = false)
{
    private const int SecondsPerDay = 86_400;
    private SnapshotRecorder? _snapshotRecorder;

    public FeatureScenario Tap(string target) => PerformActionAndRecord($"tap {target}", () => game.Tap(target));

    public FeatureScenario TapToContinue() => PerformActionAndRecord("go on", () => game.Tap("px:560,2300"));

    public FeatureScenario PressEscape() => PerformActionAndRecord("back", () => game.PressKey(Key.Escape));

    public FeatureScenario ConfirmPurchase() => PerformActionAndRecord("pay", () => game.ConfirmPurchase());

    public FeatureScenario PerformRestartAndRecord(string entryName, Action restart)
    {
        restart();
        WaitUntilIdle();
        _snapshotRecorder!.AddEntryAfterGameStart(entryName);
        return this;
    }

    public FeatureScenario PerformActionAndRecord(string entryName, Action action)
    {
        if (_snapshotRecorder == null)
        {
            WaitUntilIdle();
            _snapshotRecorder = new(game, hasClips: hasClips);
            _snapshotRecorder.AddEntry("before");
        }
        action();
        WaitUntilIdle();
        _snapshotRecorder.AddEntry(entryName);
        return this;
    }

    /// <summary>Restarts the game a minute later and again ten days later, and then compares the whole snapshot.</summary>
    /// <param name="restartsGame">False if the test continues after the comparison and the restarts would disturb it.</param>
    public void CompareWithSnapshot(string name, bool restartsGame = true)
    {
        if (restartsGame)
        {
            RestartAndRecordEachPopup("a minute later", 60);
            RestartAndRecordEachPopup("ten days later", 10 * SecondsPerDay);
        }
        _snapshotRecorder!.CompareWithRecordedSnapshot(name);
    }

    private void RestartAndRecordEachPopup(string moment, double secondsLater)
    {
        const int MaxPopups = 8;
        game.Restart(secondsLater);
        WaitUntilIdle();
        if (game.ScreenName == "board")
            game.Tap("HomeButton");
        WaitUntilIdle();
        for (var closed = 0; closed < MaxPopups && game.PopupName != "none"; closed++)
        {
            // A board week runs on most weekends, so its popup is not recorded.
            if (game.PopupName != nameof(BoardWeekPopup))
                _snapshotRecorder!.AddEntryAfterGameStart($"{moment}: {game.PopupName}");
            game.CloseTopPopup();
            WaitUntilIdle();
        }
        _snapshotRecorder!.AddEntryAfterGameStart(moment);
    }

    private void WaitUntilIdle()
    {
        game.RunFor(0.2f);
        game.RunUntil(() => game.AcceptsInput && !game.GameRoot.RewardFlights.AreRewardsFlying, 30);
        game.RunFrames(50, 1 / 20f);
    }
}
