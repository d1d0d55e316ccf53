using Tests.DiariesTests;

namespace Tests.FeaturesTests;

/// <summary>Plays a scenario action by action, and writes what the player sees, hears and has saved after each action into a snapshot.</summary>
internal sealed class FeatureScenario(HeadlessGame game, bool hasClips = false)
{
    private const int OneDay = 86_400;
    private SnapshotRecorder? _diary;

    public FeatureScenario Tap(string place) => Act($"tap {place}", () => game.Tap(place));

    /// <summary>Taps to close a rewards show.</summary>
    public FeatureScenario TapToContinue() => Act("go on", () => game.Tap("px:560,2300"));

    public FeatureScenario PressEscape() => Act("back", () => game.PressKey(Key.Escape));

    public FeatureScenario ConfirmPurchase() => Act("pay", () => game.ConfirmPurchase());

    /// <summary>Records what is new after an action that restarts the game.</summary>
    public FeatureScenario RecordRestart(string name, Action act)
    {
        act();
        Settle();
        _diary!.AddEntryAfterStart(name);
        return this;
    }

    public FeatureScenario Act(string name, Action act)
    {
        if (_diary == null)
        {
            Settle();
            _diary = new(game, hasClips: hasClips);
            _diary.AddEntry("before");
        }
        act();
        Settle();
        _diary.AddEntry(name);
        return this;
    }

    /// <summary>Restarts the game a minute and ten days later, records what the player then sees, and compares all with the saved snapshot.</summary>
    /// <param name="comesBack">False if the test plays on and the restarts would disturb it.</param>
    public void CompareWithSnapshot(string name, bool comesBack = true)
    {
        if (comesBack)
        {
            ComeBack("a minute later", 60);
            ComeBack("ten days later", 10 * OneDay);
        }
        _diary!.CompareWithRecordedSnapshot(name);
    }

    private void ComeBack(string when, double secondsLater)
    {
        const int MaxPopups = 8;
        game.Restart(secondsLater);
        Settle();
        if (game.ScreenName == "board")
            game.Tap("HomeButton");
        Settle();
        for (var closed = 0; closed < MaxPopups && game.PopupName != "none"; closed++)
        {
            // A board week runs on most weekends, so its popup tells nothing about the scenario.
            if (game.PopupName != nameof(BoardWeekPopup))
                _diary!.AddEntryAfterStart($"{when}: {game.PopupName}");
            game.CloseTopPopup();
            Settle();
        }
        _diary!.AddEntryAfterStart(when);
    }

    private void Settle()
    {
        game.RunFor(0.2f);
        game.RunUntil(() => game.AcceptsInput && !game.Master.AreRewardsFlying(), 30);
        // Larger steps are precise enough for the remaining animations.
        game.RunFrames(50, 1 / 20f);
    }
}
