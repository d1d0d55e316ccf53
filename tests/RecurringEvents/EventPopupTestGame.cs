/*
 * Drives a recurring event through its popup, for derived classes that supply the feature and its
 * timing. The constructor enables the feature, starts the player and goes home until the event or
 * its rewards show. From then on ShownEventState tells the methods when to act: JoinEvent waits
 * for StartTime, presses play and waits for Active, and JoinNextEventRun first clears what the
 * previous run left open.
 */
using Tests.TasksTests;

namespace Tests.RecurringEventsTests;

/// <summary>A player of level 9, during an event that is played in its own popup.</summary>
public abstract class EventPopupTestGame : HeadlessGame
{
    private readonly int _eventID;

    protected EventPopupTestGame(string feature, int eventID, int mainTutorialStepId, double secondsUntilEvent, bool hasTutorials)
        : base(hasTutorials: hasTutorials)
    {
        _eventID = eventID;
        EnableGameFeatures(feature);
        this.StartAtLevel(9, secondsUntilEvent, uncompletedTutorialSteps: hasTutorials ? [mainTutorialStepId] : []);
        GoHome();
    }

    /// <summary>Null if the event's popup is closed.</summary>
    public RecurringEventState? ShownEventState =>
        (PopupManager.FindPopupInTopLayer<BasePopup>() as RecurringEventPopupBase)?.ShownEventState;

    public void JoinEvent()
    {
        RunUntil(() => ShownEventState == RecurringEventState.StartTime && AcceptsInput);
        RunFor(1);
        PressPlayButton();
        RunUntil(() => ShownEventState == RecurringEventState.Active && AcceptsInput);
        RunFor(0.5f);
    }

    /// <summary>Also closes the end popup and the popup about exchanged currency.</summary>
    public void JoinNextEventRun()
    {
        PressPlayButton();
        RunUntil(() => PopupName == nameof(RecurringEventCurrencyConversionPopup) || ShownEventState == RecurringEventState.StartTime);
        RunFor(1);
        // A null state here means that the currency popup is on top, since that one is not an
        // event popup. Escape closes it; if the invitation is already showing, Escape is skipped
        // so that it stays open for JoinEvent.
        if (ShownEventState == null)
            PressKey(Key.Escape);
        JoinEvent();
    }

    public void PressPlayButton() => this.TapNode(PopupManager.FindPopupInTopLayer<RecurringEventPopup>()!.PlayButton.Node);

    /// <summary>Waits for the event's popup or for its rewards.</summary>
    public void GoHome() => this.GoHomeAndClosePopupsUntil(() => ShownEventState != null || PopupName == nameof(RewardPresentationPopup));

    public void CloseRewardPresentation()
    {
        for (var seconds = 0; PopupName == nameof(RewardPresentationPopup); seconds++, RunFor(1))
        {
            // Turns a presentation that does not close into a failure after about a minute of game
            // time instead of an endless loop.
            Assert.InRange(seconds, 0, 60);
            if (AcceptsInput)
                Tap("px:560,2300");
        }
    }

    public void GiveEventCurrency(int amount) => CallCheat("AddEventCurrency", $"eventID={_eventID}", $"amount={amount}");
}
