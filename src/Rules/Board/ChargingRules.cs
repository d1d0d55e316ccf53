namespace RibbonRoom;

/// <summary>How long spawners and chests charge, and what it costs to skip the rest.</summary>
public static class ChargingRules
{
    public static void StartCharging(BoardItemData data, ItemEntity item)
    {
        var milliseconds = data.GetChargeTimeMs();
        item.ChargingFinishAtTick = DateUtils.GetCurrentUnixMilliseconds() + milliseconds;
        LogManager.LogDebug($"Charging remaining time: {milliseconds / 1000} sec.");
    }

    public static void LogCapacityChange(ItemEntity item, float change, string reason) =>
        LogManager.LogDebug($"Capacity changed. amount: {change} new capacity: {item.CurrentCapacity} reason:{reason}");

    /// <summary>True for the chest in the tutorial about waiting times. The player can skip its waiting time for free.</summary>
    public static bool IsTutorialChest(ItemEntity item) => item is { SetID: ItemSetIDs.WelcomeChest, Level: 1 };

    /// <summary>Returns 0 if the item does not charge.</summary>
    public static int GetGemPriceToSkipCharging(BoardItemData data, ItemEntity item, int fullChargingTimeMs)
    {
        if (IsTutorialChest(item))
            return 0;
        var (fullPrice, priceStep) = data switch
        {
            RechargingSpawnerBoardItem { Config: var config } => (config.GemSkipAmount, config.GemDecreaseCount),
            ChestBoardItem { Config: var config } => (config.GemSkipAmount, config.GemDecreaseCount),
            _ => (0, 0),
        };
        var remainingMs = item.ChargingFinishAtTick - DateUtils.GetCurrentUnixMilliseconds();
        var remainingShare = Math.Clamp((float)remainingMs / Math.Max(1, fullChargingTimeMs), 0, 1);
        return CalculatePrice(fullPrice, priceStep, remainingShare);
    }

    /// <summary>The price falls with the remaining time, in steps of <paramref name="priceStep"/>, and is at least one step.</summary>
    private static int CalculatePrice(int fullPrice, int priceStep, float remainingShare)
    {
        var discount = (int)(fullPrice - remainingShare * fullPrice);
        var discountSteps = priceStep == 0 ? 0 : discount / priceStep;
        return Math.Max(fullPrice - priceStep * discountSteps, priceStep);
    }
}
