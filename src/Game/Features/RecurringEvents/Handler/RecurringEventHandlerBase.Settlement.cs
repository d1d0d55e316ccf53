namespace VevazAzovaz.RecurringEvents;

// What a turn that is over still owes is paid once: in its last show, with its farewell, or without a word if neither gets a turn.
public abstract partial class RecurringEventHandlerBase
{
    /// <summary>Popups that are still to come open within this time.</summary>
    private const float QuietSeconds = 2;

    /// <summary>Who never comes home waits no longer than that.</summary>
    private const long LatestPaymentMs = FeatureCalendarResolver.MsPerDay;

    private CurrencyConversion? _conversion;
    private float _quietFor;
    private bool _isSettled;

    /// <summary>What was settled and is still to be told; none if nothing was owed.</summary>
    public Payment? ClaimableRewardsOnFinish { get; private set; }

    /// <summary>The list of it, as reports name it.</summary>
    public virtual string ClaimableRewardsName => "feature_claimable_rewards";

    /// <summary>What that list says about them.</summary>
    public virtual string ClaimableRewardsText => Localizer.Text("key_finished_claimable_rewards_explain");

    /// <summary>The popup has something left to show before the farewell, and pays what belongs to it.</summary>
    protected virtual bool HasLastShow => false;

    /// <summary>Pays all that the turn still owes. A second call finds nothing left to pay.</summary>
    public void Settle()
    {
        if (RecurringEventEntity.IsFinishedCompletely)
            return;
        PayPrizes();
        _conversion ??= ConvertEventCurrency();
        SaveBoard();
    }

    /// <summary>Settles, and ends the turn for good.</summary>
    public void SayFarewell()
    {
        Settle();
        // The popup that tells of the exchange is queued once the event has withdrawn its others.
        FinishEvent();
        if (_conversion != null)
            PopupManager.EnqueueRecurringEventCurrencyConversionPopup(this, _conversion);
        _conversion = null;
    }

    private void PayPrizes()
    {
        _isSettled = true;
        CalculateClaimableRewardsOnFinish();
    }

    /// <summary>Pays every step that the points still cover.</summary>
    protected virtual void CalculateClaimableRewardsOnFinish()
    {
        while (CanCurrentRewardClaimable())
        {
            var step = CurrentRewardData!;
            var payment = ReceiveMainReward(step);
            IncrementStep(1);
            MoveOnFrom(step);
            TellLater(payment);
        }
    }

    protected void TellLater(Payment payment)
    {
        if (payment.Prizes.Count > 0)
            ClaimableRewardsOnFinish = new([.. ClaimableRewardsOnFinish?.Prizes ?? [], .. payment.Prizes]);
    }

    /// <summary>
    /// The player is at home, and the farewell may not come yet: she need not wait for her prizes until it does. They fly at once, so that no
    /// counter jumps. What is left over is exchanged with the farewell, which tells of it.
    /// </summary>
    private void SettleUnseen()
    {
        if (_isSettled || EventState != EventState.Finished || !IsInitialized || RecurringEventEntity.IsFinishedCompletely)
            return;
        var isDue = Live.IsHomeShown || DateUtils.CurrentMillisecond() - RecurringEventEntity.EndUnix > LatestPaymentMs;
        _quietFor = isDue && !Pointer.Blocked && !PopupManager.IsAnyPopupActive() ? _quietFor + Time.Delta : 0;
        if (_quietFor <= QuietSeconds || (Live.IsHomeShown && PopupManager.InvokePopups()))
            return;
        PayPrizes();
        SaveBoard();
        ClaimableRewardsOnFinish?.Fly();
        ClaimableRewardsOnFinish = null;
    }
}
