namespace RibbonRoom;

public partial class UserEntity
{
    /// <summary>An item that the main board doesn't know could never be placed, and would block the won items behind it.</summary>
    public static bool IsKnownItem(int setID, int level, string trigger)
    {
        if (Live.MainBoard.GetBoardItemData(setID, level, skipWarning: true) != null)
            return true;
        LogManager.LogWarningAll($"There is no item {setID}_{level}; '{trigger}' gave none");
        return false;
    }

    /// <summary>Puts an item behind the others of its type.</summary>
    public void AddRewardToActiveRewards(int setID, int level, int featureID, string trigger)
    {
        var reward = new RewardEntity(setID, level, featureID, RewardHistoryRecord.GetSingle(new(setID, level), trigger));
        int position = ActiveRewards.FindIndex(other => other.CompareTo(reward) > 0);
        if (position < 0)
            position = ActiveRewards.Count;
        ActiveRewards.Insert(position, reward);
        EventBus<BoardEvent.ActiveRewardAdded>.Raise(new() { SetID = setID, Level = level });
    }

    /// <param name="ignoreArchiveLogic">Gives the very set named, not that of the generation its chain has reached.</param>
    public void ChangeActiveRewards(int setID, int level, string trigger, bool ignoreArchiveLogic = false)
    {
        if (!IsKnownItem(setID, level, trigger))
            return;
        ChangeActiveRewardsUnreported(setID, level, trigger, ignoreArchiveLogic);
        ReportWon(ignoreArchiveLogic ? setID : Given(setID), level, 0, trigger);
    }

    public void ChangeActiveRewards(int setID, int level, int amount, string trigger)
    {
        if (!IsKnownItem(setID, level, trigger))
            return;
        for (int i = 0; i < amount; i++)
            ChangeActiveRewardsUnreported(setID, level, trigger);
        ReportWon(setID, level, amount, trigger);
    }

    public void ChangeActiveRewardsUnreported(int setID, int level, string trigger, bool ignoreArchiveLogic = false) =>
        AddRewardToActiveRewards(ignoreArchiveLogic ? setID : Given(setID), level, 0, trigger);

    public void ChangeActiveRewardsFeature(int setID, int level, int featureID, int amount, string trigger)
    {
        for (int i = 0; i < amount; i++)
            ChangeActiveRewardsFeature(setID, level, featureID, trigger);
    }

    public void ChangeActiveRewardsFeature(int setID, int level, int featureID, string trigger)
    {
        if (!IsKnownItem(setID, level, trigger))
            return;
        setID = Given(setID);
        AddRewardToActiveRewards(setID, level, featureID, trigger);
        ReportWon(setID, level, 0, trigger);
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
        LogManager.LogAll("Fixed sorting discrepancies in ActiveRewards list");
        return true;
    }

    public bool CheckDailyChallengeItem(int setID) => Live.Features?.GetDailyChallengeItemSets().Contains(setID) == true;

    private static int Given(int setID) => new ItemInfo(setID, 1).AsGiven().SetID;

    private static void ReportWon(int setID, int level, int amount, string trigger)
    {
        if (string.IsNullOrEmpty(trigger))
            return;
        var data = Live.ShownBoardData.GetExactItemData(setID, level, skipWarning: true) ?? Live.MainBoard.GetExactItemData(setID, level);
        EventBus<ReportEvent.RewardSpawn>.Raise(
            new()
            {
                BoardEntity = Live.Player!,
                BoardItemData = data!,
                Trigger = trigger,
                Amount = amount,
            }
        );
    }
}
