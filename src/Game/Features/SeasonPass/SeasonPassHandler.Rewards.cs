/*
 * Holds claimed rewards back until they can be shown, then joins them into one payment and flies
 * that. It also keeps the season's reward items in step with converted item sets, for which the
 * handler registers itself.
 */
namespace VevazAzovaz.TimedFeatures;

// Rewards are in the record as they are claimed; they fly to their places when the season's popups have closed.
public sealed partial class SeasonPassHandler : IItemRewardConvertHandler
{
    private readonly List<Payment> _payments = [];

    public bool HasPayments => _payments.Count > 0;

    public void ShowLater(Payment payment)
    {
        // Empty payments are dropped, so HasPayments means that there is something to fly.
        if (payment.Prizes.Count > 0)
            _payments.Add(payment);
    }

    public void InitializeItemRewardConversion() => ItemRewardConvertHandler.TryAddConvertHandler(this);

    public void ItemRewardConvertUpdated(ItemRewardConvertEvent.FeatureStatusUpdated e)
    {
        if (Season.ActiveSeasonJsonData is not { } rules)
            return;
        // The free phase is not among Phases, so it is put in front; either reward of a phase may
        // be null.
        foreach (var reward in rules.Phases.Prepend(rules.FreePhase).SelectMany(phase => new[] { phase.Reward, phase.PaidReward }))
        foreach (var item in reward?.Items ?? [])
            (item.SetId, item.Level) = e.Converted(item.SetId, item.Level);
    }

    private void FlyPayments()
    {
        // Payments stay queued while a popup is open or input is busy.
        if (!HasPayments || PopupManager.IsAnyPopupActive() || ScreenInput.IsBusy)
            return;
        var all = Payment.Join(_payments);
        _payments.Clear();
        all.Fly();
    }
}
