namespace RibbonRoom;

/// <summary>The makeover tasks of all characters and their rewards.</summary>
public class MakeoverTasksConfig
{
    [JsonProperty("VeskMetaCharacterRewardList")]
    [RequiredContent("makeovers give no rewards")]
    public List<MakeoverTaskRewardConfig> MetaCharacterRewardList = [];
    public MakeoverTaskTable MainMetaTaskData = new();

    /// <summary>Returns the levels of all characters that have makeover tasks.</summary>
    public HashSet<int> GetCharacterLevelsWithTasks() => [.. MainMetaTaskData.MetaTasks.Select(task => task.Level)];
}
