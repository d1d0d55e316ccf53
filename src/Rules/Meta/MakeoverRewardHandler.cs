namespace RibbonRoom;

/// <summary>Grants and describes the rewards of a character's tasks.</summary>
public static class MakeoverRewardHandler
{
    private static BalanceValues BalanceValues => CurrentGame.Balance;
    private static List<MakeoverTaskRewardConfig> AllRewardConfigs => BalanceValues.MakeoverTasksConfig.MetaCharacterRewardList;
    private static MakeoverData MakeoverData => CurrentGame.MainBoardData.MakeoverData;

    /// <summary>Returns the rewards of a character's tasks. Once the makeover has begun, these are the saved rewards.</summary>
    public static List<MakeoverTaskRewardConfig> GetRewardConfigs(int characterLevel)
    {
        var savedConfigs = GetRewardConfigsFromPlayerSave(characterLevel);
        return savedConfigs.Count > 0 ? savedConfigs : FilterRewardConfigsByCharacterLevel(AllRewardConfigs, characterLevel);
    }

    /// <summary>Grants the rewards of a task. The caller must save them together with the task.</summary>
    public static GrantedRewards GrantTaskRewards(MakeoverTask task)
    {
        var configs = GetRewardConfigs(task.Level);
        CurrentGame.Player!.Meta.BegunRewards = configs;
        var rewards = GetTaskRewards(task.Level, task.TaskNo).GrantReward(task.GetReasonForAnalytics());
        // The last task has just granted the rewards of tasks that were removed from the config. If these rewards stayed in the list,
        // GrantRewardsOfUnreachableTasks would grant them again when the player leaves before the reveal.
        if (task.TaskNo == MakeoverData.GetFinalTaskNumber(task.Level))
            configs.RemoveAll(IsTaskRemovedFromConfig);
        return rewards;
    }

    /// <summary>Grants the rewards of tasks that the player can't reach any more, because the last task is completed.</summary>
    public static GrantedRewards GrantRewardsOfUnreachableTasks(MakeoverTask finalTask)
    {
        var meta = CurrentGame.Player!.Meta;
        var rewardsOfOpenTasks = GetRewardConfigsFromPlayerSave(finalTask.Level)
            .FindAll(config => meta.FindCompletedTaskByNumber(finalTask.Level, config.TaskNo) == null);
        meta.BegunRewards = null;
        return rewardsOfOpenTasks.ConvertAll(config => config.MetaCharacterReward).GrantReward(finalTask.GetReasonForAnalytics());
    }

    /// <summary>Returns the task's rewards that are shown to the player. XP is only included if the config says so.</summary>
    public static List<RewardEntry> GetTaskRewardsForDisplay(int characterLevel, int taskNo)
    {
        var showsXP = BalanceValues.LevelRewardsConfig.XPShowConfig.ShowMetaTaskPopup;
        return GetTaskRewards(characterLevel, taskNo).GetValidRewards().FindAll(reward => showsXP || !IsXP(reward));

        static bool IsXP(RewardEntry reward) => reward is { Kind: RewardKind.Collectable, Id: (int)CollectableType.XP };
    }

    /// <summary>Returns a chest with the rewards of the character's last task, or null if there are none.</summary>
    public static RewardEntry? FindChestOfFinalTask(int characterLevel)
    {
        var rewards = GetTaskRewardsForDisplay(characterLevel, MakeoverData.GetFinalTaskNumber(characterLevel));
        if (rewards.Count == 0)
            return null;
        return RewardEntry.CreateForChest(0, rewards) with { Sprite = MakeoverData.ChestSprites.CharacterRewardChestSprite };
    }

    private static List<MakeoverTaskRewardConfig> GetRewardConfigsFromPlayerSave(int characterLevel) =>
        FilterRewardConfigsByCharacterLevel(CurrentGame.Player?.Meta?.BegunRewards ?? [], characterLevel);

    private static List<MakeoverTaskRewardConfig> FilterRewardConfigsByCharacterLevel(
        List<MakeoverTaskRewardConfig> rewards,
        int characterLevel
    ) => rewards.FindAll(config => config.CharacterLevel == characterLevel);

    /// <summary>The last task also grants the rewards of tasks that were removed during the makeover.</summary>
    private static List<CombinedReward?> GetTaskRewards(int characterLevel, int taskNo)
    {
        return GetRewardConfigs(characterLevel).FindAll(IsGrantedByTask).ConvertAll(config => config.MetaCharacterReward);

        bool IsGrantedByTask(MakeoverTaskRewardConfig config)
        {
            if (config.TaskNo == taskNo)
                return true;
            return IsTaskRemovedFromConfig(config) && taskNo == MakeoverData.GetFinalTaskNumber(characterLevel);
        }
    }

    private static bool IsTaskRemovedFromConfig(MakeoverTaskRewardConfig rewardConfig) =>
        CurrentGame.Player?.Meta is { } meta
        && meta.FindCompletedTaskByNumber(rewardConfig.CharacterLevel, rewardConfig.TaskNo) == null
        && MakeoverData.FindTask(rewardConfig.CharacterLevel, rewardConfig.TaskNo) == null;
}
