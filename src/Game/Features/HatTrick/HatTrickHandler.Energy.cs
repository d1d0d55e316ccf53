namespace RibbonRoom;

// Spent energy fills a bar, and a full bar pays sticks.
public partial class HatTrickHandler
{
    /// <summary>The last row repeats.</summary>
    public int GetEnergyForFill(int fillIndex) => FindFillConfig(fillIndex)?.EnergyConsume ?? int.MaxValue;

    public int GetSticksForFill(int fillIndex) => FindFillConfig(fillIndex)?.StickAmount ?? 0;

    /// <summary>One tap pays at most one fill; the rest stays in the bar.</summary>
    protected override void OnSpawnerEnergySpent(SpawnerTap spent)
    {
        AddProgress(spent.EnergyCost);
        var fill = FindFillConfig(HatTrickExtraEntity.RewardIndex);
        if (fill == null)
            return;
        if (Progress >= fill.EnergyConsume)
        {
            HatTrickExtraEntity.RewardIndex++;
            RecurringEventEntity.Progress = Math.Max(0, Progress - fill.EnergyConsume);
            AddEventCurrency(fill.StickAmount, BoardReason);
        }
        (TaskStripIcon as HatTrickIcon)?.AddUnshownEnergy(spent.EnergyCost);
    }

    private HatTrickEnergyStickConfig? FindFillConfig(int fillIndex)
    {
        var fills = extraConfig.EnergyStickConfigList;
        if (fills == null || fills.Count == 0)
            return null;
        return fills[Math.Min(fillIndex, fills.Count - 1)];
    }
}
