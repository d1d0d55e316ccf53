namespace RibbonRoom;

/// <summary>The event's icon on the home screen, with the remaining time and the number of steps to claim.</summary>
public partial class RecurringEventHomeIcon : BaseHomeIcon
{
    public Picture EmblemPicture = null!;
    public FeatureCountdownView Countdown = null!;

    public RecurringEventHandlerBase Handler => (RecurringEventHandlerBase)Feature!;

    protected bool IsEventFinished => Handler.EventState == RecurringEventState.Finished;

    public void OnIconClicked()
    {
        if (IsEventFinished)
            CurrentGame.Features!.EndEvent(Handler);
        else if (Handler.IsActive && Handler.CanClaimFromHomeIcon)
            Handler.ClaimRewards();
        else
        {
            if (Handler.IsTutorialRunning)
                Tutorials.NotifyOfStepActionDone(TutorialStepId.FeatureIcon);
            Handler.OpenEventPopup(isTutorial: Handler.IsTutorialRunning);
        }
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        // Events without a position come last.
        SortOrder = Handler.Content.DisplayOrder > 0 ? Handler.Content.DisplayOrder : int.MaxValue;
        EmblemPicture.Sprite = Handler.Content.MetaIconSprite ?? EmblemPicture.Sprite;
        // If the emblem is invisible (alpha 0), an animated figure replaces it.
        if (EmblemPicture.Alpha > 0)
            AnimationPreset.GetByName("EmblemSway").StartAnimation(EmblemPicture.Node);
        UpdateEveryFrame();
    }

    protected override void UpdateEveryFrame()
    {
        base.UpdateEveryFrame();
        Countdown.ShowCountdownOrFinishedText(IsEventFinished ? 0 : Handler.CurrentRun.MsUntilNextStartOrEnd);
        ShowBadge((IsEventFinished ? 0 : Handler.GetCountOnHomeIcon()) - _boughtItemCountNotYetInBadge);
    }

    /// <param name="countOnBadge">The number of steps to claim, or the amount of event currency to spend.</param>
    protected virtual void ShowBadge(int countOnBadge) => NotificationBadge?.ShowCount(countOnBadge);
}
