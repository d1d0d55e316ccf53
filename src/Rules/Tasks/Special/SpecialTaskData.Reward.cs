namespace RibbonRoom;

public partial class SpecialTaskData
{
    public DailyRewardData? DesignedReward;

    /// <summary>
    /// The reward of the task. If the player has already accepted the task, this is the reward that was shown then, even if the config has
    /// changed.
    /// </summary>
    [JsonIgnore]
    public DailyRewardData PromisedOrConfiguredReward
    {
        get
        {
            var story = CurrentGame.Player?.BoardTask.SpecialTaskEntity;
            var promisedReward = story?.ActiveTaskID == ID ? story.PromisedReward : null;
            return promisedReward ?? GetSpecialTaskConfig()?.Reward ?? DesignedReward ?? new();
        }
    }

    public SingleSpecialTaskConfig? GetSpecialTaskConfig() => CurrentGame.Balance.SpecialTasksConfig?.FindConfigOfSpecialTask(ID);
}
