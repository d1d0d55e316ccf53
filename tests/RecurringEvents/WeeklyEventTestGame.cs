/*
 * Plays a single recurring event from its first popup to its rewards. The constructor places the
 * clock shortly before the chosen event's week and stops at home, where a popup of the event may
 * be open. Tests then call JoinEvent, add points with a cheat and claim steps on the board. The
 * waiting methods close popups of other features but leave those of the event alone, as EventPopup
 * and its event ID tell them apart.
 */
using Tests.FeaturesTests;

namespace Tests.RecurringEventsTests;

/// <summary>A player of level 9 in the first minutes of a week-long event run.</summary>
public sealed class WeeklyEventTestGame : HeadlessGame
{
    public const int PinataPartyId = 1,
        DateNightId = 2,
        ArtStudioId = 3,
        RushId = 4,
        GalacticDreamId = 5,
        SecondsPerDay = 24 * 3600;

    /// <summary>The tutorial steps of most events and races.</summary>
    public static readonly TutorialStepId[] EventTutorialSteps =
    [
        TutorialStepId.FeatureIcon,
        TutorialStepId.FeaturePurpose,
        TutorialStepId.FeatureInfoButton,
        TutorialStepId.FeaturePlayButton,
    ];

    public WeeklyEventTestGame(int eventID = PinataPartyId, bool hasTutorials = false, string language = "en")
        : base(hasTutorials: hasTutorials)
    {
        // Must be set before GoHome, which uses the ID to recognize the event's popup.
        EventId = eventID;
        Device.Language = language;
        EnableGameFeatures(eventID == GalacticDreamId ? ["GalacticDream"] : ["PinataParty", "DateNight", "ArtStudio", "Rush"]);
        // The four events enabled together follow each other by 604,800 seconds, which is one
        // week: 80,000, then 684,800, 1,289,600 and 1,894,400. Galactic Dream is enabled alone and
        // uses 166,400, one day after the first of them.
        this.StartAtLevel(
            9,
            // Seconds from the start of the test to the start of the event.
            eventID switch
            {
                PinataPartyId => 80_000,
                DateNightId => 684_800,
                ArtStudioId => 1_289_600,
                GalacticDreamId => 166_400,
                _ => 1_894_400,
            },
            uncompletedTutorialSteps: hasTutorials ? [127, 128, 129, 130, 134] : []
        );
        GoHome();
    }

    public int EventId { get; }

    public RecurringEventHandlerBase Handler => GameRoot.FeatureManager.FindRecurringEvent<RecurringEventHandlerBase>(EventId)!;

    public RecurringEventEntity? SavedEvent =>
        GameRoot.PlayerSave.FeatureEntity?.RecurringEventEntities?.Find(record => record.ID == EventId);

    /// <summary>
    /// Each step states only its own points, so steps of 10 and 15 points need 25 together.
    /// </summary>
    public int PointsForFirstTwoSteps => Handler.Progress.Steps.Take(2).Sum(step => step.NeededPoint);

    /// <summary>
    /// Null if the top popup belongs to another feature or another event, even if this event's
    /// popup is open below it.
    /// </summary>
    public RecurringEventPopupBase? EventPopup =>
        PopupManager.FindPopupInTopLayer<BasePopup>() is RecurringEventPopupBase popup && popup.Handler.ID == EventId ? popup : null;

    private bool AreOtherPopupsClosed => PopupName == "none" || EventPopup != null;

    public static bool IsEventIconOnTaskStrip(int eventID) =>
        CurrentGame.TaskStrip!.Icons.FindFeatureIcon(eventID) is { IsDestroyed: false };

    public WeeklyEventTestGame JoinEvent()
    {
        // The popup is used twice: its button first starts the event, and once the popup shows the
        // active state, the same button leads on. Call this only before the event is joined,
        // because the first wait needs the state StartTime.
        RunUntil(() => EventPopup?.ShownEventState == RecurringEventState.StartTime);
        RunFor(1);
        Tap($"{EventPopup!.GetType().Name}/PlayButton");
        RunUntil(() => EventPopup?.ShownEventState == RecurringEventState.Active && AcceptsInput);
        RunFor(1);
        Tap($"{EventPopup!.GetType().Name}/PlayButton");
        GoToBoard();
        return this;
    }

    public void GoToBoard()
    {
        RunFor(1);
        if (ScreenName == "home")
            Tap("PlayButtonView/PlayButton");
        RunUntil(() => ScreenName == "board" && AcceptsInput);
        RunFor(2);
        // Presses Escape for at most eight popups, with a second for each to close.
        for (var i = 0; i < 8 && PopupName != "none"; i++, RunFor(1))
            PressKey(Key.Escape);
    }

    /// <summary>Closes other popups at home, until a popup of the event opens or none is left.</summary>
    public void GoHome()
    {
        this.GoHomeAndClosePopupsUntil(IsEventPopupOpen);
    }

    /// <summary>Closes other popups, until a popup of the event opens or none is left.</summary>
    public void WaitForEventPopup()
    {
        this.ClosePopupsUntil(IsEventPopupOpen);
    }

    /// <summary>Claims the reward at the event's icon above the board.</summary>
    public void ClaimRewardOfCurrentStep()
    {
        // Remembered because a claim shows its success by a higher step number. After the last
        // step the game may go home instead, so the wait accepts that too.
        var step = Handler.Progress.CurrentStepNumber;
        Tap(EventId == PinataPartyId ? "PinataPartyIcon/PopupButton" : "RecurringEventTaskStripIcon/PopupButton");
        RunUntil(() => Handler.Progress.CurrentStepNumber > step || ScreenName == "home");
        WaitUntilIdle();
        // A popup in another state, such as one that ends the event, stays open for the test to
        // examine.
        if (EventPopup?.ShownEventState != RecurringEventState.Active)
            return;
        PressKey(Key.Escape);
        RunFor(1);
    }

    /// <summary>Closes other popups, until nothing happens for three seconds.</summary>
    public void WaitUntilIdle()
    {
        for (var (quiet, seconds) = (0, 0); quiet < 3; seconds++, RunFor(1))
        {
            // Fails the test if popups or blocked input prevent three quiet seconds in a row for
            // about five minutes.
            Assert.InRange(seconds, 0, 300);
            quiet = AcceptsInput && AreOtherPopupsClosed ? quiet + 1 : 0;
            if (AcceptsInput && quiet == 0)
                this.CloseTopPopup();
        }
    }

    public void PerformActionAndCompareWithSnapshot(string actionName, Action action, string snapshotName) =>
        new FeatureScenario(this, hasClips: true)
            .PerformActionAndRecord(actionName, () =>
            {
                // The snapshot is only taken after the game has settled, so popups that open late
                // are part of it.
                action();
                WaitUntilIdle();
            })
            .CompareWithSnapshot(snapshotName, restartsGame: false);

    public void AddEventPoints(int points) => CallCheat("AddEventPoints", $"eventID={EventId}", $"points={points}");

    /// <summary>
    /// The popup with granted rewards is recognized by its class name alone, without regard to the
    /// event's ID.
    /// </summary>
    private bool IsEventPopupOpen() => EventPopup != null || PopupName == nameof(RecurringEventGrantedRewardsPopup);
}
