namespace RibbonRoom;

/// <summary>An event's icon at home: the time that is left, and how many steps can be claimed. A tap opens the event's popup.</summary>
public partial class RecurringEventHomeIcon
    : BaseHomeIcon,
        IEventReceiver<RecurringEvent.RewardClaimed>,
        IEventReceiver<RecurringEvent.CurrencyHitIconAnimationFirstItemHit>,
        IEventReceiver<RecurringEvent.EventCurrencyChanged>,
        IEventReceiver<RecurringEvent.ActivateEvent>,
        IEventReceiver<RecurringEvent.EventCycle>,
        IEventReceiver<RecurringEvent.FinishEventOnUpdateTick>
{
    public Picture Emblem = null!;
    public CountdownBackgroundController Countdown = null!;

    public RecurringEventHandlerBase Handler => (RecurringEventHandlerBase)Feature!;

    protected bool IsFinished => Handler.EventState == EventState.Finished;

    public virtual void OpenPopup()
    {
        if (!IsFinished && Handler.IsActive && Handler.CanRewardClaimableOnMeta() && Handler.IsGoingToMaxOut())
            Handler.FinishEvent(FeatureEndType.MaxReached);
        if (IsFinished)
            Live.Features!.SayGoodbye(Handler);
        else
        {
            if (Handler.IsTutorialRunning)
                Lessons.Finish(TutorialIndex.FeatureIcon);
            Handler.ShowGenericPopup(Handler.IsTutorialRunning);
        }
    }

    public void OnEvent(RecurringEvent.RewardClaimed e)
    {
        if (e.RecurringEventId == Handler.ID)
            ShowClaimable();
    }

    public void OnEvent(RecurringEvent.CurrencyHitIconAnimationFirstItemHit e)
    {
        if (e.RecurringEventId == Handler.ID)
            ShowClaimable();
    }

    public void OnEvent(RecurringEvent.EventCurrencyChanged e)
    {
        if (e.ID == Handler.ID)
            ShowClaimable();
    }

    public void OnEvent(RecurringEvent.ActivateEvent e)
    {
        if (e.ID == Handler.ID)
            ShowClaimable();
    }

    public void OnEvent(RecurringEvent.EventCycle e)
    {
        if (e.ID == Handler.ID)
            ShowClaimable();
    }

    public void OnEvent(RecurringEvent.FinishEventOnUpdateTick e)
    {
        if (e.recurringEventHandlerBase == Handler)
            ShowClaimable();
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        // At home what is always there keeps its place at the top.
        SortOrder = RecurringEventHelper.GetRecurringEventOrder(Handler.ID) is > 0 and var place ? place : int.MaxValue;
        Emblem.Sprite = Handler.GetHomeIconAsset<Sprite>() ?? Emblem.Sprite;
        // One that is a figure moves by itself.
        if (Emblem.Alpha > 0)
            AnimationLoop.Named("EmblemSway").StartAnim(Emblem.Node);
        ShowTime();
        ShowClaimable();
    }

    protected override void UpdateTick()
    {
        base.UpdateTick();
        ShowTime();
    }

    /// <summary>Whether the badge counts.</summary>
    protected virtual bool IsNotificationText() => true;

    private void ShowTime() => Countdown.Show(IsFinished ? 0 : Handler.RemainingTime);

    private void ShowClaimable()
    {
        // An event with a currency of its own shows how much there is to spend.
        var count =
            IsFinished ? 0
            : Handler is IEventCurrencyHandler currency ? (Handler.IsActive ? currency.GetEventCurrencyAmount() : 0)
            : Handler.CalculateClaimableStepCount();
        count -= _boughtUnseen;
        NotificationBadge?.StopNotification();
        if (count > 0)
            ArrangeNotification(enable: true, $"{count}", IsNotificationText());
    }
}
