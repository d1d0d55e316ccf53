namespace RibbonRoom;

// Spent energy fills a bar. For each full bar, the player gets sticks, which open hats.
public partial class HatTrickHandler
{
    /// <summary>
    /// Returns the energy that is needed to fill the bar. The config has a row for each filling; later fillings use the last row.
    /// </summary>
    public int GetEnergyNeededForFullBar(int timesFilledBefore) => FindEnergyBarConfig(timesFilledBefore)?.EnergyConsume ?? int.MaxValue;

    public int GetSticksForFullEnergyBar(int timesFilledBefore) => FindEnergyBarConfig(timesFilledBefore)?.StickAmount ?? 0;

    /// <summary>Adds the spent energy. One tap can fill the bar only once; the rest of the energy stays in the bar.</summary>
    protected override void OnSpawnerEnergySpent(SpawnerTap tap)
    {
        AddEventPoints(tap.EnergyCost);
        var fill = FindEnergyBarConfig(SavedHatTrick.RewardIndex);
        if (fill == null)
            return;
        if (Progress.PointsInCurrentStep >= fill.EnergyConsume)
            StartNextEnergyBarAndGrantSticks(fill);
        EventBus<RecurringEvent.EnergyAddedToEventBar>.Raise(new(ID, tap.EnergyCost));
    }

    private void StartNextEnergyBarAndGrantSticks(HatTrickBarFillConfig filledBar)
    {
        SavedHatTrick.RewardIndex++;
        Progress.SetPoints(Math.Max(0, Progress.PointsInCurrentStep - filledBar.EnergyConsume));
        AddEventCurrency(filledBar.StickAmount, SpawnerCurrencyReasonForAnalytics);
    }

    private HatTrickBarFillConfig? FindEnergyBarConfig(int timesFilledBefore)
    {
        var fills = extraConfig.EnergyStickConfigList;
        if (fills == null || fills.Count == 0)
            return null;
        return fills[Math.Min(timesFilledBefore, fills.Count - 1)];
    }
}
