/*
 * Ties one configured reward to its remaining stock and grants it on a sale. The configured reward
 * is fixed when the slot is created, while the offered one is worked out at each read, because an
 * item may have to be replaced. Display and granting use the offered reward; IsRewardAvailable
 * judges the configured one.
 */
namespace RibbonRoom;

public sealed class DailySupplySlot(DailySuppliesItemConfig config, ShelfSlotStock stock) : ConfiguredShelfSlot(config, stock)
{
    /// <summary>
    /// First needs at least one entry; the handler creates slots only for configs with exactly one
    /// valid reward.
    /// </summary>
    private readonly RewardEntry _configuredReward = config.GetAllRewards().First();

    public override RewardEntry OfferedReward => _configuredReward.ReplaceUnavailableItemOrEnergy();

    public override string PurchaseReasonForAnalytics => "daily_supply";

    public override Action? ShowInfoAction
    {
        get
        {
            if (Item is not { } item)
                return null;
            // Null means that there is nothing to explain: rewards that are not items, and items
            // that belong to a feature, get no info action.
            var isFeatureItem = InactiveFeatureItemReplacer.TryGetFeatureOfItem(item, out _);
            return isFeatureItem ? null : () => ShopHelper.ShowItemInfo(item);
        }
    }

    public ItemInfo? Item => OfferedReward.Kind == RewardKind.Item ? new(OfferedReward.Id, OfferedReward.ItemLevel) : null;

    /// <summary>False for an item of a feature that is not running, because the player would only get its placeholder item.</summary>
    public bool IsRewardAvailable
    {
        get
        {
            if (_configuredReward.Kind != RewardKind.Item)
                return true;
            // Built from the configured reward, because OfferedReward may already be the
            // replacement and would no longer reveal the feature.
            ItemInfo item = new(_configuredReward.Id, _configuredReward.ItemLevel);
            var isFeatureItem = InactiveFeatureItemReplacer.TryGetFeatureOfItem(item, out var feature);
            return !isFeatureItem || feature.IsActive;
        }
    }

    public override void ReportRewardShown() => EventBus<AnalyticsEvents.DailySupplyShown>.Raise(new(this));

    protected override void ReportSale() => EventBus<AnalyticsEvents.DailySupplyClaimed>.Raise(new(this));

    protected override void GrantReward()
    {
        if (PriceType == ShelfSlotPriceType.Free)
            Tutorials.NotifyOfStepActionDone(TutorialStepId.FreeSupply);
        // Grants the reward. The flying rewards update the counters when they arrive.
        OfferedReward.GrantReward($"{PurchaseReasonForAnalytics}_{PriceType}".ToLowerInvariant());
        ReduceStock();
    }
}
