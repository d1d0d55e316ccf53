namespace RibbonRoom;

public partial class SpecialTaskData
{
    public DailyRewardData? AuthoredReward;

    /// <summary>An accepted chapter pays what it promised.</summary>
    [JsonIgnore]
    public DailyRewardData Reward
    {
        get
        {
            var story = CurrentGame.Player?.BoardTask.SpecialTaskEntity;
            var promisedReward = story?.ActiveTaskID == ID ? story.PromisedReward : null;
            return promisedReward ?? GetSpecialTaskConfig()?.Reward ?? AuthoredReward ?? new();
        }
    }

    public SpecialTaskConfigItem? GetSpecialTaskConfig() => CurrentGame.Balance.BalanceSpecialTask?.GetItem(ID);
}

public partial class StoryData
{
    /// <summary>The story stops where the authored list or the remote one stops.</summary>
    public bool IsStoryCompleted(int nextSpecialTaskId) =>
        SpecialTaskDataList.ElementAtOrDefault(nextSpecialTaskId - 1)?.GetSpecialTaskConfig() == null;
}
