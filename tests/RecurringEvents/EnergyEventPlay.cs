using Tests.TasksTests;

namespace Tests.RecurringEventsTests;

/// <summary>A player of level 9 at home, while an event runs that is played in its own popup.</summary>
/// <param name="feature">The event's name among the features.</param>
/// <param name="eventID">Its number.</param>
/// <param name="mainLesson">The lesson that stands for all of its lessons.</param>
/// <param name="secondsLater">From the bench's first day to the event's turn.</param>
/// <param name="lessons">Whether it still teaches itself.</param>
public abstract class EnergyEventPlay : HeadlessGame
{
    private readonly int _eventID;

    protected EnergyEventPlay(string feature, int eventID, int mainLesson, double secondsLater, bool lessons)
        : base(hasTutorials: lessons)
    {
        _eventID = eventID;
        EnableFeatures(feature);
        this.ReturnAt(9, secondsLater, toLearn: lessons ? [mainLesson] : []);
        GoHome();
    }

    /// <summary>The form of the event's popup, if that is open.</summary>
    public EventState? Form => (PopupManager.FindTopLayerPopup<BasePopup>() as RecurringEventPopupBase)?.State;

    /// <summary>Accepts the invitation: the game opens.</summary>
    public void Join()
    {
        RunUntil(() => Form == EventState.StartTime && AcceptsInput);
        RunFor(1);
        PressPlay();
        RunUntil(() => Form == EventState.Active && AcceptsInput);
        RunFor(0.5f);
    }

    /// <summary>Leaves the farewell of a turn, sees what her currency was exchanged for, and joins the next turn.</summary>
    public void JoinAfterFarewell()
    {
        PressPlay();
        RunUntil(() => PopupName == nameof(RecurringEventCurrencyConversionPopup) || Form == EventState.StartTime);
        RunFor(1);
        if (Form == null)
            PressKey(Key.Escape);
        Join();
    }

    /// <summary>In the popup that is open.</summary>
    public void PressPlay() => this.TapOn(PopupManager.FindTopLayerPopup<RecurringEventPopup>()!.PlayButton.Node);

    /// <summary>Goes home, to what the event has to say or to pay.</summary>
    public void GoHome() => this.ComeHomeTo(() => Form != null || PopupName == nameof(RewardsShowPopup));

    /// <summary>Looks at the rewards show to its end, if there is one.</summary>
    public void SeeShow()
    {
        for (var seconds = 0; PopupName == nameof(RewardsShowPopup); seconds++, RunFor(1))
        {
            Assert.InRange(seconds, 0, 60);
            if (AcceptsInput)
                Tap("px:560,2300");
        }
    }

    public void GiveCurrency(int amount) => CallCheat("AddEventCurrency", $"eventID={_eventID}", $"amount={amount}");
}
