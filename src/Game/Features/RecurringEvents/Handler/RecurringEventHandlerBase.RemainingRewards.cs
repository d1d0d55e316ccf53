namespace RibbonRoom;

// What a turn that is over still owes is claimed for the player, and its goodbye tells of it at home.
public abstract partial class RecurringEventHandlerBase : IEventRunHandler
{
    /// <summary>Time ran out while she was just being taught.</summary>
    private bool _wasInTutorialAtEnd;

    public EventRun EventRun =>
        IsInitialized
            ? new(EventState == EventState.Finished ? 0 : Config.EndTime, HasPlayerJoined, RecurringEventEntity.IsFinishedCompletely)
            : default;

    public bool CanShowEndPopup => CurrentGame.IsHomeScreenSelected && !CurrentGame.IsBoardShown;

    /// <summary>The list of what was paid, as reports name it.</summary>
    public virtual string GrantedRewardsReportName => "feature_claimable_rewards";

    /// <summary>What that list says about it.</summary>
    public virtual string GrantedRewardsExplanation => Localizer.GetText("key_finished_claimable_rewards_explain");

    /// <summary>There is something left to show before the farewell, which pays what belongs to it.</summary>
    protected virtual bool HasFinalResultToShow => false;

    private bool HasPlayerJoined => _wasInTutorialAtEnd || ShouldShowEndPopup(RecurringEventEntity);

    public GrantedRewards ClaimRemainingRewards()
    {
        if (EventState != EventState.Finished)
            FinishEvent(FeatureEndType.TimeOut);
        ExchangeRemainingItemsForPoints();
        return HasFinalResultToShow ? new([]) : GrantRemainingRewards();
    }

    /// <summary>The last show, or the list of what was paid; then, with the next call, the farewell, which closes the turn.</summary>
    public virtual void ShowEndPopup(GrantedRewards remainingRewards)
    {
        if (remainingRewards.Rewards.Count > 0)
            PopupManager.Open<RecurringEventGrantedRewardsPopup>(popup => popup.Initialize(this, remainingRewards));
        else
            OpenPopup(isAutomatic: true);
    }

    /// <summary>The farewell is shown. Currency of the event's own is exchanged with it.</summary>
    public void OnEndPopupShown()
    {
        var conversion = ConvertEventCurrency();
        FinishEvent();
        if (conversion != null)
            PopupManager.OpenWhenIdle<RecurringEventCurrencyConversionPopup>(
                popup => popup.Initialize(this, conversion),
                RecurringEventContentReader.SharedConfig.CurrencyConversionPopup
            );
    }

    /// <summary>What still lies around at the end counts, too.</summary>
    protected virtual void ExchangeRemainingItemsForPoints() { }

    /// <summary>Pays every step that the points still cover.</summary>
    protected virtual GrantedRewards GrantRemainingRewards() => GrantClaimableSteps(int.MaxValue);
}
