namespace RibbonRoom;

// Spent energy fills a bar. The player gets sticks for each full bar.
public partial class HatTrickHandler
{
    /// <summary>Returns the energy that fills the bar. The last row of the config repeats.</summary>
    public int GetEnergyToFillBar(int fillIndex) => FindBarFillConfig(fillIndex)?.EnergyConsume ?? int.MaxValue;

    public int GetSticksForFilledBar(int fillIndex) => FindBarFillConfig(fillIndex)?.StickAmount ?? 0;

    /// <summary>Adds the spent energy. One tap can fill the bar only once; the rest of the energy stays in the bar.</summary>
    protected override void OnSpawnerEnergySpent(SpawnerTap spent)
    {
        AddProgress(spent.EnergyCost);
        var fill = FindBarFillConfig(HatTrickExtraEntity.RewardIndex);
        if (fill == null)
            return;
        if (Progress >= fill.EnergyConsume)
        {
            HatTrickExtraEntity.RewardIndex++;
            RecurringEventEntity.Progress = Math.Max(0, Progress - fill.EnergyConsume);
            AddEventCurrency(fill.StickAmount, GrantedBySpawnerReason);
        }
        (TaskStripIcon as HatTrickIcon)?.AddUnshownEnergy(spent.EnergyCost);
    }

    private HatTrickEnergyStickConfig? FindBarFillConfig(int fillIndex)
    {
        var fills = extraConfig.EnergyStickConfigList;
        if (fills == null || fills.Count == 0)
            return null;
        return fills[Math.Min(fillIndex, fills.Count - 1)];
    }
}
