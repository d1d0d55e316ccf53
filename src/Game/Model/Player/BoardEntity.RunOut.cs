namespace RibbonRoom.Model;

// To a closed game a clock that runs ahead is time that has passed. What that has ended comes back when the clock is put right.
public partial class BoardEntity
{
    public RunOutEntity? RunOut;

    /// <summary>At a start, before anybody clears away what ran out since she last played.</summary>
    public void NoteRunOut(long lastPlayedAt)
    {
        var now = DateUtils.CurrentMillisecond();
        bool HasRunOut(long end) => end > lastPlayedAt && end <= now;

        var runOut = new RunOutEntity { LastPlayedAt = lastPlayedAt };
        if (User.UnlimitedEnergyEntity is { Active: true } energy && HasRunOut(energy.EndMs))
            runOut.UnlimitedEnergy = energy;
        runOut.Trades = (Inventory?.ArchiveTaskItems ?? []).FindAll(trade => trade.IsActive() && HasRunOut(trade.EndTimeSeconds * 1000));
        if (
            BoardTask is { TimeLimitedTaskEntity: { } hurry }
            && HasRunOut(hurry.TaskEndTime)
            && BoardTask.ActiveTasks.Find(task => task.BoardTaskType == BoardTaskType.TimeLimited) is { } customer
        )
            (runOut.Customer, runOut.Hurry) = (customer, hurry);
        if (User.PiggyBankEntity is { } safe && HasRunOut(safe.FullPiggyBankPopupEndTime))
            runOut.Safe = safe;
        if (GetShopEntity()?.StarterPackEntity is { StarterPackDisabled: false } pack && HasRunOut(pack.StarterPackFinishTime))
            runOut.StarterPackEnd = pack.StarterPackFinishTime;
        if (!runOut.IsEmpty)
            RunOut = RecordCopy.Of(runOut);
    }

    /// <summary>What would still run. A clock may be put right in several steps, so the rest stays noted.</summary>
    public void BringBackRunOut()
    {
        var now = DateUtils.CurrentMillisecond();
        // A clock that is further back than when she had last played has ended nothing.
        if (RunOut is not { } runOut || now < runOut.LastPlayedAt)
            return;
        if (runOut.UnlimitedEnergy is { } energy && energy.EndMs > now)
        {
            runOut.UnlimitedEnergy = null;
            if (User.UnlimitedEnergyEntity.EndMs < energy.EndMs)
                User.UnlimitedEnergyEntity = energy;
        }
        foreach (var trade in runOut.Trades.FindAll(trade => trade.EndTimeSeconds * 1000 > now))
        {
            runOut.Trades.Remove(trade);
            Inventory.ArchiveTaskItems.RemoveAll(other => other.LinkId == trade.LinkId);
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
    /// <summary>By the clock of then. Notes of earlier versions don't tell it, and bring nothing back.</summary>
    public long LastPlayedAt = long.MaxValue;

    public UnlimitedEnergyEntity? UnlimitedEnergy;
    public List<InventoryEntity.ArchiveTaskEntity> Trades = [];
    public BoardTaskItem? Customer;
    public TimeLimitedTaskEntity? Hurry;
    public PiggyBankEntity? Safe;
    public long StarterPackEnd;

    internal bool IsEmpty => this is { UnlimitedEnergy: null, Trades: [], Customer: null, Safe: null, StarterPackEnd: 0 };
}
