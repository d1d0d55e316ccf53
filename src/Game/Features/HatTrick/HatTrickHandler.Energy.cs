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
        if (FindFillConfig(HatTrickExtraEntity.RewardIndex) is not { } row)
            return;
        if (Progress >= row.EnergyConsume)
        {
            HatTrickExtraEntity.RewardIndex++;
            RecurringEventEntity.Progress = Math.Max(0, Progress - row.EnergyConsume);
            AddEventCurrency(row.StickAmount, BoardReason);
        }
        (TaskStripIcon as HatTrickIcon)?.AddUnshownEnergy(spent.EnergyCost);
    }

    private HatTrickEnergyStickConfig? FindFillConfig(int fillIndex) =>
        extraConfig.EnergyStickConfigList is { Count: > 0 } rows ? rows[Math.Min(fillIndex, rows.Count - 1)] : null;
}
