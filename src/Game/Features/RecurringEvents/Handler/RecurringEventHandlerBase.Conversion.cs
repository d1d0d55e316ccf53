namespace VevazAzovaz.RecurringEvents;

// The steps may pay items of a feature that does not run: then they pay its stand-ins.
public abstract partial class RecurringEventHandlerBase : IItemRewardConvertHandler
{
    /// <summary>The player's own steps and the configuration's are often one list: converted items match no pair a second time.</summary>
    protected virtual IEnumerable<RecurringRewardData> ConvertibleRewards =>
        (_recurringEventEntity?.SavedActiveRewards ?? []).Concat(ModelData.VeskRewards ?? []);

    public virtual void InitializeItemRewardConversion() => ItemRewardConvertHandler.TryAddConvertHandler(this);

    public virtual void ItemRewardConvertUpdated(ItemRewardConvertEvent.FeatureStatusUpdated e)
    {
        foreach (
            var item in ConvertibleRewards.SelectMany(step =>
                (step.Items ?? []).Concat((step.SupRewards ?? []).SelectMany(sup => sup.Items ?? []))
            )
        )
            (item.SetId, item.Level) = e.Converted(item.SetId, item.Level);
    }
}
