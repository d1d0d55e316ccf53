using Tests.TasksTests;
using VevazAzovaz.RecurringEvents;

namespace Tests.RecurringEventsTests;

/// <summary>A player of level 9 at home, while an event runs that is played in its own popup.</summary>
/// <param name="feature">The event's name among the features.</param>
/// <param name="eventID">Its number.</param>
/// <param name="mainLesson">The lesson that stands for all of its lessons.</param>
/// <param name="secondsLater">From the bench's first day to the event's turn.</param>
/// <param name="lessons">Whether it still teaches itself.</param>
public abstract class EnergyEventPlay : PlayedGame
{
    private readonly int _eventID;

    protected EnergyEventPlay(string feature, int eventID, int mainLesson, double secondsLater, bool lessons)
        : base(lessons: lessons)
    {
        _eventID = eventID;
        AlsoRun(feature);
        Start();
        User.Level = 9;
        if (lessons)
            foreach (var step in Enum.GetValues<TutorialIndex>().Where(step => (int)step < 1000 && (int)step != mainLesson))
                Master.BoardEntity.AddToCompletedTutorials(step, false, false);
        SkipIntroductions();
        User.SaveBoard();
        Reopen(secondsLater);
        GoHome();
    }

    /// <summary>The form of the event's popup, if that is open.</summary>
    public EventState? Form => (PopupManager.GetLastActivePopup<BasePopup>() as RecurringEventPopupBase)?.State;

    /// <summary>Accepts the invitation: the game opens.</summary>
    public void Join()
    {
        StepUntil(() => Form == EventState.StartTime && TakesInput);
        Step(1);
        PressPlay();
        StepUntil(() => Form == EventState.Active && TakesInput);
        Step(0.5f);
    }

    /// <summary>In the popup that is open.</summary>
    public void PressPlay() => this.TapOn(PopupManager.GetLastActivePopup<RecurringEventPopup>()!.PlayButton.Node);

    public void GoHome()
    {
        if (ScreenName == "board")
            Tap("HomeButton");
        StepUntil(() => ScreenName == "home");
        Step(3);
        for (var i = 0; i < 12 && (!TakesInput || (PopupName != "none" && Form == null)); i++, Step(2))
            if (TakesInput)
                PressKey(Key.Escape);
    }

    /// <summary>Looks at the rewards show to its end, if there is one.</summary>
    public void SeeShow()
    {
        for (; PopupName == nameof(RewardsShowAreaView); Step(1))
            if (TakesInput)
                Tap("px:560,2300");
    }

    public void GiveCurrency(int amount) => CallCheat("AddEventCurrency", $"eventID={_eventID}", $"amount={amount}");
}
