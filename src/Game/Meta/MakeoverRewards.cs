namespace RibbonRoom;

/// <summary>Grants and describes the rewards of a character's tasks.</summary>
public static class MakeoverRewards
{
    private static BalanceValues BalanceValues => CurrentGame.Balance;
    private static List<MetaRewardConfig> ConfiguredRewards => BalanceValues.BalanceMetaTaskConfig.MetaCharacterRewardList;
    private static MetaData MetaData => MasterController.Instance.MainBoardData.MetaData;

    /// <summary>A makeover that has begun pays to its end what it promised then.</summary>
    public static List<MetaRewardConfig> GetRewardConfigs(int characterLevel)
    {
        var savedConfigs = GetSavedRewardConfigs(characterLevel);
        return savedConfigs.Count > 0 ? savedConfigs : FilterByCharacter(ConfiguredRewards, characterLevel);
    }

    /// <summary>The caller saves, together with the task itself.</summary>
    public static GrantedRewards GrantTaskRewards(MetaTask task)
    {
        var configs = GetRewardConfigs(task.Level);
        CurrentGame.Player!.Meta.BegunRewards = configs;
        var rewards = GetTaskRewards(task.Level, task.TaskNo).GrantReward(task.GetReportReason());
        // That paid for those that are gone, too, and she may leave before the reveal.
        if (task.TaskNo == MetaData.GetRevealTaskNo(task.Level))
            configs.RemoveAll(IsTaskRemovedFromConfig);
        return rewards;
    }

    /// <summary>For whoever has done the last task that is left: she comes to none of the others.</summary>
    public static GrantedRewards GrantRemainingRewards(MetaTask lastTask)
    {
        var meta = CurrentGame.Player!.Meta;
        var undone = GetSavedRewardConfigs(lastTask.Level)
            .FindAll(record => meta.FindCompletedTaskByNo(lastTask.Level, record.TaskNo) == null);
        meta.BegunRewards = null;
        return undone.ConvertAll(record => record.MetaCharacterReward).GrantReward(lastTask.GetReportReason());
    }

    /// <summary>What a task pays and shows; experience is only paid.</summary>
    public static List<RewardEntry> GetDisplayedRewards(int characterLevel, int taskNo)
    {
        var showsXP = BalanceValues.BalanceLevelRewardConfig.XPShowConfig.ShowMetaTaskPopup;
        return GetTaskRewards(characterLevel, taskNo).GetValidEntries().FindAll(reward => showsXP || !IsXP(reward));

        static bool IsXP(RewardEntry reward) => reward is { Kind: GameRewardType.Collectable, Id: (int)CollectableType.XP };
    }

    /// <summary>The chest that the character's last task pays.</summary>
    public static RewardEntry? FindLastTaskChest(int characterLevel)
    {
        var rewards = GetDisplayedRewards(characterLevel, MetaData.GetRevealTaskNo(characterLevel));
        if (rewards.Count == 0)
            return null;
        return RewardEntry.CreateChest(0, rewards) with { Sprite = MetaData.ChestSprites.CharacterRewardChestSprite };
    }

    private static List<MetaRewardConfig> GetSavedRewardConfigs(int characterLevel) =>
        FilterByCharacter(CurrentGame.Player?.Meta?.BegunRewards ?? [], characterLevel);

    private static List<MetaRewardConfig> FilterByCharacter(List<MetaRewardConfig> rewards, int characterLevel) =>
        rewards.FindAll(record => record.CharacterLevel == characterLevel);

    /// <summary>The last task also pays what was promised for those that are gone since.</summary>
    private static List<GameMainReward?> GetTaskRewards(int characterLevel, int taskNo)
    {
        var isLastTask = taskNo == MetaData.GetRevealTaskNo(characterLevel);
        var configs = GetRewardConfigs(characterLevel)
            .FindAll(config => config.TaskNo == taskNo || (isLastTask && IsTaskRemovedFromConfig(config)));
        return configs.ConvertAll(config => config.MetaCharacterReward);
    }

    private static bool IsTaskRemovedFromConfig(MetaRewardConfig rewardConfig) =>
        CurrentGame.Player?.Meta is { } meta
        && meta.FindCompletedTaskByNo(rewardConfig.CharacterLevel, rewardConfig.TaskNo) == null
        && MetaData.FindTask(rewardConfig.CharacterLevel, rewardConfig.TaskNo) == null;
}
