namespace VevazAzovaz.Model;

// To a closed game a clock that runs ahead is time that has passed. What that has ended comes back when the clock is put right.
public partial class BoardEntity
{
    public RunOutEntity? RunOut;

    /// <summary>At a start, before anybody clears away what ran out meanwhile.</summary>
    public void NoteRunOut()
    {
        var now = DateUtils.CurrentMillisecond();
        var runOut = RunOut ?? new();
        if (User.UnlimitedEnergyEntity is { Active: true } energy && energy.EndMs <= now)
            runOut.UnlimitedEnergy = energy;
        if ((Inventory?.ArchiveTaskItems ?? []).FindAll(trade => trade.IsActive() && trade.EndTimeSeconds * 1000 <= now) is [_, ..] trades)
            runOut.Trades = trades;
        if (
            BoardTask is { TimeLimitedTaskEntity: { } hurry }
            && hurry.IsTimeLimitedTaskExpired()
            && BoardTask.ActiveTasks.Find(task => task.BoardTaskType == BoardTaskType.TimeLimited) is { } customer
        )
            (runOut.Customer, runOut.Hurry) = (customer, RecordCopy.Of(hurry));
        if (User.PiggyBankEntity is { } safe && safe.IsFullCountdownStarted() && safe.GetRemainingOfferTime() < 1)
            runOut.Safe = RecordCopy.Of(safe);
        if (GetShopEntity()?.StarterPackEntity is { StarterPackDisabled: false, StarterPackFinishTime: > 0 and var end } && end <= now)
            runOut.StarterPackEnd = end;
        if (!runOut.IsEmpty)
            RunOut = runOut;
    }

    /// <summary>What would still run. A clock may be put right in several steps, so the rest stays noted.</summary>
    public void BringBackRunOut()
    {
        if (RunOut is not { } runOut)
            return;
        var now = DateUtils.CurrentMillisecond();
        if (runOut.UnlimitedEnergy is { } energy && energy.EndMs > now)
        {
            runOut.UnlimitedEnergy = null;
            if (!User.UnlimitedEnergyEntity.Active)
                User.UnlimitedEnergyEntity = energy;
        }
        foreach (var trade in runOut.Trades.FindAll(trade => trade.EndTimeSeconds * 1000 > now))
        {
            runOut.Trades.Remove(trade);
            (trade.Activated, trade.Removed) = (true, false);
            if (!Inventory.ArchiveTaskItems.Exists(other => other.LinkId == trade.LinkId))
                Inventory.ArchiveTaskItems.Add(trade);
        }
        if (runOut is { Customer: { } customer, Hurry: { } hurry } && hurry.TaskEndTime > now)
        {
            (runOut.Customer, runOut.Hurry) = (null, null);
            BringBack(customer, hurry);
        }
        if (runOut.Safe is { } safe && safe.FullPiggyBankPopupEndTime > now)
        {
            runOut.Safe = null;
            BringBack(safe);
        }
        if (runOut.StarterPackEnd > now && GetShopEntity()?.StarterPackEntity is { } pack)
        {
            (pack.StarterPackDisabled, pack.StarterPackFinishTime) = (false, runOut.StarterPackEnd);
            runOut.StarterPackEnd = 0;
        }
        if (runOut.IsEmpty)
            RunOut = null;
    }

    /// <summary>Only one is in a hurry at a time: who came meanwhile stays.</summary>
    private void BringBack(BoardTaskItem customer, TimeLimitedTaskEntity hurry)
    {
        if (BoardTask.HasActiveTask(BoardTaskType.TimeLimited))
            return;
        hurry.TaskStartTime = BoardTask.TimeLimitedTaskEntity?.TaskStartTime ?? hurry.TaskStartTime;
        BoardTask.TimeLimitedTaskEntity = hurry;
        BoardTask.ActiveTasks.Add(customer);
    }

    private void BringBack(PiggyBankEntity safe)
    {
        // She may have opened a safe since.
        if (User.PiggyBankEntity.PiggyBankMainLevel != safe.PiggyBankMainLevel)
            return;
        // What was saved up since finds no room in the full one.
        safe.NextLevelPiggyBankGems = Math.Max(safe.NextLevelPiggyBankGems, User.PiggyBankEntity.PiggyBankTotalGemCount);
        User.PiggyBankEntity = safe;
    }
}

/// <summary>What ran out while the game was closed.</summary>
public class RunOutEntity
{
    public UnlimitedEnergyEntity? UnlimitedEnergy;
    public List<InventoryEntity.ArchiveTaskEntity> Trades = [];
    public BoardTaskItem? Customer;
    public TimeLimitedTaskEntity? Hurry;
    public PiggyBankEntity? Safe;
    public long StarterPackEnd;

    internal bool IsEmpty => this is { UnlimitedEnergy: null, Trades: [], Customer: null, Safe: null, StarterPackEnd: 0 };
}
