namespace RibbonRoom;

public partial class UserEntity
{
    /// <summary>An item that the main board doesn't know could never be placed, and would block the won items behind it.</summary>
    public static bool IsKnownItem(int setID, int level, string trigger)
    {
        if (CurrentGame.MainBoard.GetBoardItemData(setID, level, skipWarning: true) != null)
            return true;
        LogManager.LogWarningToAll($"There is no item {setID}_{level}; '{trigger}' gave none");
        return false;
    }

    /// <summary>Lays items among the won ones, behind the others of their type.</summary>
    /// <param name="exact">Gives the very set named, not that of the generation its chain has reached.</param>
    public void Win(int setID, int level, string trigger, int amount = 1, int featureID = 0, bool exact = false)
    {
        if (!IsKnownItem(setID, level, trigger))
            return;
        var kind = exact ? new ItemInfo(setID, level) : new ItemInfo(setID, level).AsGiven();
        for (int i = 0; i < amount; i++)
        {
            var won = new RewardEntity(kind.SetID, level, featureID, RewardHistoryRecord.GetSingle(kind, trigger));
            int place = ActiveRewards.FindIndex(other => other.CompareTo(won) > 0);
            ActiveRewards.Insert(place < 0 ? ActiveRewards.Count : place, won);
            EventBus<BoardEvent.ActiveRewardAdded>.Raise(new() { SetID = kind.SetID, Level = level });
        }
        ReportWon(kind, amount, trigger);
    }

    public void RemoveActiveRewards(int setID)
    {
        ActiveRewards.RemoveAll(reward => reward.SetID == setID);
        SaveBoard();
    }

    public void RemoveActiveReward(RewardEntity rewardEntity) => ActiveRewards.Remove(rewardEntity);

    public void RemoveAllActiveRewards() => ActiveRewards.Clear();

    /// <summary>Lays some of the won items below the others, which can then be taken.</summary>
    public void LayBelow(Predicate<RewardEntity> goesDown)
    {
        foreach (var reward in ActiveRewards.FindAll(goesDown).AsEnumerable().Reverse())
        {
            RemoveActiveReward(reward);
            ActiveRewards.Insert(0, reward);
        }
        SaveBoard();
        EventBusRaiser.RewardAreaUIUpdate();
    }

    /// <returns>Whether the list was out of order.</returns>
    public bool CheckAndFixRewardSorting()
    {
        var sorted = ActiveRewards.Order().ToList();
        if (sorted.SequenceEqual(ActiveRewards))
            return false;
        ActiveRewards.Clear();
        ActiveRewards.AddRange(sorted);
        LogManager.LogToAll("Fixed sorting discrepancies in ActiveRewards list");
        return true;
    }

    public bool CheckDailyChallengeItem(int setID) => CurrentGame.Features?.GetDailyChallengeItemSets().Contains(setID) == true;

    private static void ReportWon(ItemInfo kind, int amount, string trigger)
    {
        if (string.IsNullOrEmpty(trigger))
            return;
        var data = CurrentGame.ShownBoardData.GetExactItemData(kind, skipWarning: true) ?? CurrentGame.MainBoard.GetExactItemData(kind);
        EventBus<ReportEvent.RewardSpawn>.Raise(
            new()
            {
                BoardEntity = CurrentGame.Player!,
                BoardItemData = data!,
                Trigger = trigger,
                Amount = amount,
            }
        );
    }
}
