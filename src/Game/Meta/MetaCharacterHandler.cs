namespace RibbonRoom;

/// <summary>Grants and describes the rewards of a character's tasks.</summary>
public static class MetaCharacterHandler
{
    private static BalanceValues Balance => CurrentGame.Balance;
    private static List<MetaRewardConfig> AllRewards => Balance.BalanceMetaTaskConfig.MetaCharacterRewardList;
    private static MetaData MetaData => MasterController.Instance.MainBoardData.MetaData;

    /// <summary>A makeover that has begun pays to its end what it promised then.</summary>
    public static List<MetaRewardConfig> GetMetaCharacterRewardList(int level) =>
        Begun(level) is { Count: > 0 } begun ? begun : OfLevel(AllRewards, level);

    /// <summary>The caller saves, together with the task itself.</summary>
    public static GrantedRewards Pay(MetaTaskItem task)
    {
        var promised = CurrentGame.Player!.Meta.BegunRewards = GetMetaCharacterRewardList(task.Level);
        var payment = RewardsOf(task.Level, task.TaskNo).Pay(task.GetTrigger());
        // That paid for those that are gone, too, and she may leave before the reveal.
        if (task.TaskNo == MetaData.GetRevealTaskNoForLevel(task.Level))
            promised.RemoveAll(IsGone);
        return payment;
    }

    /// <summary>For whoever has done the last task that is left: she comes to none of the others.</summary>
    public static GrantedRewards PayUndone(MetaTaskItem last)
    {
        var meta = CurrentGame.Player!.Meta;
        var undone = Begun(last.Level).FindAll(record => meta.GetMetaTaskItemEntity(last.Level, record.TaskNo) == null);
        meta.BegunRewards = null;
        return undone.ConvertAll(record => record.MetaCharacterReward).Pay(last.GetTrigger());
    }

    /// <summary>What a task pays and shows; experience is only paid.</summary>
    public static List<RewardEntry> GetPrizes(int level, int taskNo)
    {
        bool showsXP = Balance.BalanceLevelRewardConfig.XPShowConfig.ShowMetaTaskPopup;
        return RewardsOf(level, taskNo)
            .Read()
            .FindAll(prize => showsXP || (prize.Kind, prize.Id) != (GameRewardType.Collectable, (int)CollectableType.XP));
    }

    /// <summary>The chest that the character's last task pays.</summary>
    public static RewardEntry? GetLastChest(int level) =>
        GetPrizes(level, MetaData.GetRevealTaskNoForLevel(level)) is { Count: > 0 } prizes
            ? RewardEntry.Chest(0, prizes) with
            {
                Picture = MetaData.MetaCommonAssetContainer.MetaCharacterRewardChestSprite,
            }
            : null;

    private static List<MetaRewardConfig> Begun(int level) => OfLevel(CurrentGame.Player?.Meta?.BegunRewards ?? [], level);

    private static List<MetaRewardConfig> OfLevel(List<MetaRewardConfig> rewards, int level) =>
        rewards.FindAll(record => record.CharacterLevel == level);

    /// <summary>The last task also pays what was promised for those that are gone since.</summary>
    private static List<GameMainReward?> RewardsOf(int level, int taskNo) =>
        GetMetaCharacterRewardList(level)
            .FindAll(record => record.TaskNo == taskNo || (IsGone(record) && taskNo == MetaData.GetRevealTaskNoForLevel(level)))
            .ConvertAll(record => record.MetaCharacterReward);

    private static bool IsGone(MetaRewardConfig record) =>
        CurrentGame.Player?.Meta is { } meta
        && meta.GetMetaTaskItemEntity(record.CharacterLevel, record.TaskNo) == null
        && MetaData.GetMetaTaskItem(record.CharacterLevel, record.TaskNo) == null;
}
