namespace RibbonRoom;

public partial class SpecialTaskData
{
    public DailyRewardData? DesignedReward;

    /// <summary>The reward of the task. An accepted task keeps the reward that the player was promised.</summary>
    [JsonIgnore]
    public DailyRewardData Reward
    {
        get
        {
            var story = CurrentGame.Player?.BoardTask.SpecialTaskEntity;
            var promisedReward = story?.ActiveTaskID == ID ? story.PromisedReward : null;
            return promisedReward ?? GetSpecialTaskConfig()?.Reward ?? DesignedReward ?? new();
        }
    }

    public SingleSpecialTaskConfig? GetSpecialTaskConfig() => CurrentGame.Balance.SpecialTaskConfig?.FindConfigOfSpecialTask(ID);
}

public partial class StoryData
{
    /// <summary>True if there is no further special task, either in the content or in the remote config.</summary>
    public bool IsStoryCompleted(int nextSpecialTaskId) =>
        SpecialTaskDataList.ElementAtOrDefault(nextSpecialTaskId - 1)?.GetSpecialTaskConfig() == null;
}
