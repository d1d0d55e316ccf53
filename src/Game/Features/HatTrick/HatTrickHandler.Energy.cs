namespace RibbonRoom;

// Spent energy fills a bar, and a full bar pays sticks.
public partial class HatTrickHandler
{
    /// <summary>The last row repeats.</summary>
    public int GetEnergyConsumeAmount(int step) => RowOf(step)?.EnergyConsume ?? int.MaxValue;

    public int GetRewardStickAmount(int step) => RowOf(step)?.StickAmount ?? 0;

    /// <summary>One tap pays at most one fill; the rest stays in the bar.</summary>
    protected override void CountEnergy(EnergyConsumeResult spent)
    {
        ChangeProgress(spent.EnergyConsumeAmount);
        if (RowOf(HatTrickExtraEntity.RewardIndex) is not { } row)
            return;
        if (Progress >= row.EnergyConsume)
        {
            HatTrickExtraEntity.RewardIndex++;
            RecurringEventEntity.Progress = Math.Max(0, Progress - row.EnergyConsume);
            IncreaseEventCurrency(row.StickAmount, FromBoard);
        }
        (StripIcon as HatTrickIcon)?.FallBehind(spent.EnergyConsumeAmount);
    }

    private HatTrickEnergyStickConfig? RowOf(int step) =>
        extraConfig.EnergyStickConfigList is { Count: > 0 } rows ? rows[Math.Min(step, rows.Count - 1)] : null;
}
