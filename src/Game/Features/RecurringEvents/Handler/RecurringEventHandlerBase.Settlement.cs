namespace RibbonRoom;

// What a turn that is over still owes is claimed for the player, and its goodbye tells of it at home.
public abstract partial class RecurringEventHandlerBase : IEventRunHandler
{
    /// <summary>Time ran out while she was just being taught.</summary>
    private bool _wasTaught;

    public EventRun Turn =>
        IsInitialized
            ? new(EventState == EventState.Finished ? 0 : Config.EndTime, IsJoined, RecurringEventEntity.IsFinishedCompletely)
            : default;

    public bool CanSayGoodbye => CurrentGame.IsHomeChosen && !CurrentGame.IsBoardShown;

    /// <summary>The list of what was paid, as reports name it.</summary>
    public virtual string ClaimableRewardsName => "feature_claimable_rewards";

    /// <summary>What that list says about it.</summary>
    public virtual string ClaimableRewardsText => Localizer.Text("key_finished_claimable_rewards_explain");

    /// <summary>There is something left to show before the farewell, which pays what belongs to it.</summary>
    protected virtual bool HasLastShow => false;

    private bool IsJoined => _wasTaught || IsOwedFarewell(RecurringEventEntity);

    public GrantedRewards Settle()
    {
        if (EventState != EventState.Finished)
            FinishEvent(FeatureEndType.TimeOut);
        GatherLeftovers();
        return HasLastShow ? new([]) : PayPrizes();
    }

    /// <summary>The last show, or the list of what was paid; then, with the next call, the farewell, which closes the turn.</summary>
    public virtual void SayGoodbye(GrantedRewards paid)
    {
        if (paid.Prizes.Count > 0)
            PopupManager.Open<RecurringEventClaimRewardsPopup>(popup => popup.Initialize(this, paid));
        else
            ShowGenericPopup(byItself: true);
    }

    /// <summary>The farewell is shown. Currency of the event's own is exchanged with it.</summary>
    public void SayFarewell()
    {
        var conversion = ConvertEventCurrency();
        FinishEvent();
        if (conversion != null)
            PopupManager.OpenLater<RecurringEventCurrencyConversionPopup>(
                popup => popup.Initialize(this, conversion),
                RecurringEventContent.Shared.CurrencyConversionPopup
            );
    }

    /// <summary>What still lies around at the end counts, too.</summary>
    protected virtual void GatherLeftovers() { }

    /// <summary>Pays every step that the points still cover.</summary>
    protected virtual GrantedRewards PayPrizes() => PaySteps(int.MaxValue);
}
