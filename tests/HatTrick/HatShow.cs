using VevazAzovaz.RecurringEvents;

namespace Tests.HatTrickTests;

/// <summary>A player of level 9 at home, on the last day of Hat Trick.</summary>
public sealed class HatShow : PlayedGame
{
    public HatShow(bool lessons = false)
        : base(lessons: lessons)
    {
        AlsoRun("HatTrick");
        Start();
        User.Level = 9;
        if (lessons)
            foreach (var step in Enum.GetValues<TutorialIndex>().Where(step => (int)step is not (136 or >= 1000)))
                Master.BoardEntity.AddToCompletedTutorials(step, false, false);
        SkipIntroductions();
        User.SaveBoard();
        Reopen();
        GoHome();
    }

    public HatTrickHandler Trick => Master.MasterFeatureHandler.GetHandlerWithoutCheck<HatTrickHandler>(FeatureIDs.HatTrick)!;

    public int Sticks => Trick.GetEventCurrencyAmount();

    /// <summary>The form of the event's popup, if that is open.</summary>
    public EventState? Form => (PopupManager.GetLastActivePopup<BasePopup>() as RecurringEventPopupBase)?.State;

    /// <summary>Accepts the invitation: the stage opens.</summary>
    public HatShow Join()
    {
        StepUntil(() => Form == EventState.StartTime && TakesInput);
        Step(1);
        Tap("HatTrickPopup/PlayButton");
        StepUntil(() => Form == EventState.Active && TakesInput);
        return this;
    }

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

    /// <summary>Opens hats until the bunny is found; its panel is open then.</summary>
    public void FindBunny()
    {
        var (level, round) = (Trick.Step, Trick.GetCycleCount());
        while ((level, round) == (Trick.Step, Trick.GetCycleCount()))
        {
            StepUntil(() => TakesInput);
            Tap("HatTrickHatContainer/ClickButton");
            Step(0.1f);
        }
        StepUntil(() => TakesInput);
        Step(1);
    }

    /// <summary>Looks at the rewards show to its end, if there is one.</summary>
    public void SeeShow()
    {
        for (; PopupName == nameof(RewardsShowAreaView); Step(1))
            if (TakesInput)
                Tap("px:560,2300");
    }

    public void Continue()
    {
        Tap("HatTrickPrizePanel/ContinueButton");
        Step(0.2f);
        StepUntil(() => TakesInput);
        Step(1);
    }
}
