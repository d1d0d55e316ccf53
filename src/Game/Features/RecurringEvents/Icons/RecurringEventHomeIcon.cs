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
        SortOrder = RecurringEventOrder.GetEventOrder(Handler.ID) is > 0 and var place ? place : int.MaxValue;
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
        // An event with a currency of its own shows how much there is to spend.
        var count =
            IsFinished ? 0
            : Handler is IEventCurrencyHandler currency ? (Handler.IsActive ? currency.GetEventCurrencyAmount() : 0)
            : Handler.GetClaimableStepCount();
        ShowBadge(count - _hiddenBoughtItemCount);
    }

    /// <param name="count">What there is to take.</param>
    protected virtual void ShowBadge(int count) => NotificationBadge?.ShowCount(count);
}
