namespace VevazAzovaz.Model;

// To a closed game a clock that runs ahead is time that has passed. What that has ended comes back when the clock is put right.
public partial class BoardEntity
{
    public RunOutEntity? RunOut;

    /// <summary>At a start, before anybody clears away what ran out meanwhile.</summary>
    public void NoteRunOut()
    {
        var now = DateUtils.CurrentMillisecond();
        var unlimited = User.UnlimitedEnergyEntity is { Active: true } energy && energy.EndMs <= now ? energy : null;
        var trades = (Inventory?.ArchiveTaskItems ?? []).FindAll(trade => trade.IsActive() && trade.EndTimeSeconds * 1000 <= now);
        if (unlimited != null || trades.Count > 0)
            RunOut = new() { UnlimitedEnergy = unlimited, Trades = trades };
    }

    public void BringBackRunOut()
    {
        if (RunOut is not { } runOut)
            return;
        var now = DateUtils.CurrentMillisecond();
        if (runOut.UnlimitedEnergy is { } energy && energy.EndMs > now && !User.UnlimitedEnergyEntity.Active)
            User.UnlimitedEnergyEntity = energy;
        foreach (var trade in runOut.Trades.Where(trade => trade.EndTimeSeconds * 1000 > now))
        {
            (trade.Activated, trade.Removed) = (true, false);
            if (!Inventory.ArchiveTaskItems.Exists(other => other.LinkId == trade.LinkId))
                Inventory.ArchiveTaskItems.Add(trade);
        }
        RunOut = null;
    }
}

/// <summary>What ran out while the game was closed.</summary>
public class RunOutEntity
{
    public UnlimitedEnergyEntity? UnlimitedEnergy;
    public List<InventoryEntity.ArchiveTaskEntity> Trades = [];
}
