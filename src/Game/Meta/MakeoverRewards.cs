namespace RibbonRoom;

/// <summary>Grants and describes the rewards of a character's tasks.</summary>
public static class MakeoverRewards
{
    private static BalanceValues BalanceValues => CurrentGame.Balance;
    private static List<MetaTaskRewardConfig> AllRewardConfigs => BalanceValues.MetaTasksConfig.MetaCharacterRewardList;
    private static MakeoverData MetaData => MasterController.Instance.MainBoardData.MetaData;

    /// <summary>
    /// Returns the rewards of a character's tasks. If the player has already begun the makeover, the saved rewards are used, even if the
    /// config has changed.
    /// </summary>
    public static List<MetaTaskRewardConfig> GetRewardConfigs(int characterLevel)
    {
        var savedConfigs = GetSavedRewardConfigs(characterLevel);
        return savedConfigs.Count > 0 ? savedConfigs : GetRewardConfigsOfCharacter(AllRewardConfigs, characterLevel);
    }

    /// <summary>Grants the rewards of a task. The caller must save them together with the task.</summary>
    public static GrantedRewards GrantTaskRewards(MetaTask task)
    {
        var configs = GetRewardConfigs(task.Level);
        CurrentGame.Player!.Meta.BegunRewards = configs;
        var rewards = GetTaskRewards(task.Level, task.TaskNo).GrantReward(task.GetReportedReason());
        // The last task has just granted the rewards of tasks that were removed from the config. They are deleted from the save, because
        // GrantRemainingRewards would otherwise grant them again if the player leaves before the reveal.
        if (task.TaskNo == MetaData.GetLastTaskNo(task.Level))
            configs.RemoveAll(IsTaskRemovedFromConfig);
        return rewards;
    }

    /// <summary>
    /// Grants the rewards of uncompleted tasks that the player can't reach any more, because the last task is already completed.
    /// </summary>
    public static GrantedRewards GrantRemainingRewards(MetaTask lastTask)
    {
        var meta = CurrentGame.Player!.Meta;
        var rewardsOfOpenTasks = GetSavedRewardConfigs(lastTask.Level)
            .FindAll(config => meta.FindCompletedTaskByNo(lastTask.Level, config.TaskNo) == null);
        meta.BegunRewards = null;
        return rewardsOfOpenTasks.ConvertAll(config => config.MetaCharacterReward).GrantReward(lastTask.GetReportedReason());
    }

    /// <summary>Returns the rewards of a task that the game shows. XP is always granted, but only shown if the config says so.</summary>
    public static List<RewardEntry> GetTaskRewardsForDisplay(int characterLevel, int taskNo)
    {
        var showsXP = BalanceValues.LevelRewardsConfig.XPShowConfig.ShowMetaTaskPopup;
        return GetTaskRewards(characterLevel, taskNo).GetValidRewards().FindAll(reward => showsXP || !IsXP(reward));

        static bool IsXP(RewardEntry reward) => reward is { Kind: GameRewardType.Collectable, Id: (int)CollectableType.XP };
    }

    /// <summary>Returns a chest with the rewards of the character's last task, or null if there are none.</summary>
    public static RewardEntry? FindChestOfLastTask(int characterLevel)
    {
        var rewards = GetTaskRewardsForDisplay(characterLevel, MetaData.GetLastTaskNo(characterLevel));
        if (rewards.Count == 0)
            return null;
        return RewardEntry.CreateChest(0, rewards) with { Sprite = MetaData.ChestSprites.CharacterRewardChestSprite };
    }

    private static List<MetaTaskRewardConfig> GetSavedRewardConfigs(int characterLevel) =>
        GetRewardConfigsOfCharacter(CurrentGame.Player?.Meta?.BegunRewards ?? [], characterLevel);

    private static List<MetaTaskRewardConfig> GetRewardConfigsOfCharacter(List<MetaTaskRewardConfig> rewards, int characterLevel) =>
        rewards.FindAll(config => config.CharacterLevel == characterLevel);

    /// <summary>The last task also grants the rewards of tasks that have been removed since the makeover began.</summary>
    private static List<CombinedReward?> GetTaskRewards(int characterLevel, int taskNo)
    {
        return GetRewardConfigs(characterLevel).FindAll(IsGrantedByTask).ConvertAll(config => config.MetaCharacterReward);

        bool IsGrantedByTask(MetaTaskRewardConfig config)
        {
            if (config.TaskNo == taskNo)
                return true;
            return IsTaskRemovedFromConfig(config) && taskNo == MetaData.GetLastTaskNo(characterLevel);
        }
    }

    private static bool IsTaskRemovedFromConfig(MetaTaskRewardConfig rewardConfig) =>
        CurrentGame.Player?.Meta is { } meta
        && meta.FindCompletedTaskByNo(rewardConfig.CharacterLevel, rewardConfig.TaskNo) == null
        && MetaData.FindTask(rewardConfig.CharacterLevel, rewardConfig.TaskNo) == null;
}
