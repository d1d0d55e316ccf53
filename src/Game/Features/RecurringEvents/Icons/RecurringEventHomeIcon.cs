namespace RibbonRoom;

/// <summary>An event's icon at home: the time that is left, and how many steps can be claimed. A tap opens the event's popup.</summary>
public partial class RecurringEventHomeIcon : BaseHomeIcon
{
    public Picture Emblem = null!;
    public FeatureCountdownView Countdown = null!;

    public RecurringEventHandlerBase Handler => (RecurringEventHandlerBase)Feature!;

    protected bool IsFinished => Handler.EventState == EventState.Finished;

    public void OpenPopup()
    {
        if (IsFinished)
            CurrentGame.Features!.EndEvent(Handler);
        else if (Handler.IsActive && Handler.CanClaimFromHomeIcon)
            Handler.ClaimReward();
        else
        {
            if (Handler.IsTutorialRunning)
                Lessons.NotifyStepDone(TutorialStepId.FeatureIcon);
            Handler.OpenPopup(Handler.IsTutorialRunning);
        }
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        // At home what is always there keeps its place at the top.
        var eventOrder = RecurringEventOrder.GetEventOrder(Handler.ID);
        SortOrder = eventOrder > 0 ? eventOrder : int.MaxValue;
        Emblem.Sprite = Handler.Content.MetaIconSprite ?? Emblem.Sprite;
        // One that is a figure moves by itself.
        if (Emblem.Alpha > 0)
            AnimationLoop.Named("EmblemSway").StartAnimation(Emblem.Node);
        UpdateTick();
    }

    protected override void UpdateTick()
    {
        base.UpdateTick();
        Countdown.ShowRemainingTimeOrFinished(IsFinished ? 0 : Handler.CountdownMs);
        ShowBadge(GetBadgeCount() - _hiddenBoughtItemCount);
    }

    private int GetBadgeCount()
    {
        if (IsFinished)
            return 0;
        // An event with a currency of its own shows how much there is to spend.
        if (Handler is IEventCurrencyHandler currency)
            return Handler.IsActive ? currency.GetEventCurrencyAmount() : 0;
        return Handler.GetClaimableStepCount();
    }

    /// <param name="count">What there is to take.</param>
    protected virtual void ShowBadge(int count) => NotificationBadge?.ShowCount(count);
}
