namespace RibbonRoom;

/// <summary>An event's icon at home: the time that is left, and how many steps can be claimed. A tap opens the event's popup.</summary>
public partial class RecurringEventHomeIcon : BaseHomeIcon
{
    public Picture Emblem = null!;
    public CountdownBackgroundController Countdown = null!;

    public RecurringEventHandlerBase Handler => (RecurringEventHandlerBase)Feature!;

    protected bool IsFinished => Handler.EventState == EventState.Finished;

    public void OpenPopup()
    {
        if (IsFinished)
            CurrentGame.Features!.SayGoodbye(Handler);
        else if (Handler.IsActive && Handler.IsClaimedFromHomeIcon)
            Handler.Claim();
        else
        {
            if (Handler.IsTutorialRunning)
                Lessons.Finish(TutorialIndex.FeatureIcon);
            Handler.ShowGenericPopup(Handler.IsTutorialRunning);
        }
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        // At home what is always there keeps its place at the top.
        SortOrder = RecurringEventHelper.GetRecurringEventOrder(Handler.ID) is > 0 and var place ? place : int.MaxValue;
        Emblem.Sprite = Handler.Content.MetaIconSprite ?? Emblem.Sprite;
        // One that is a figure moves by itself.
        if (Emblem.Alpha > 0)
            AnimationLoop.Named("EmblemSway").StartAnim(Emblem.Node);
        UpdateTick();
    }

    protected override void UpdateTick()
    {
        base.UpdateTick();
        Countdown.Show(IsFinished ? 0 : Handler.RemainingTime);
        // An event with a currency of its own shows how much there is to spend.
        var count =
            IsFinished ? 0
            : Handler is IEventCurrencyHandler currency ? (Handler.IsActive ? currency.GetEventCurrencyAmount() : 0)
            : Handler.CalculateClaimableStepCount();
        ShowBadge(count - _boughtUnseen);
    }

    /// <param name="count">What there is to take.</param>
    protected virtual void ShowBadge(int count) => NotificationBadge?.ShowCount(count);
}
