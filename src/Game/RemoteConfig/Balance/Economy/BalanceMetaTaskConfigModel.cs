namespace RibbonRoom;

/// <summary>The makeover tasks of all characters and what they pay.</summary>
public class BalanceMetaTaskConfigModel
{
    [JsonProperty("VeskMetaCharacterRewardList")]
    [RequiredContent("makeovers pay nothing")]
    public List<MetaRewardConfig> MetaCharacterRewardList = [];
    public MetaTaskData MainMetaTaskData = new();

    /// <summary>The characters who have something to be done.</summary>
    public HashSet<int> GetCharacterLevels() => [.. MainMetaTaskData.MetaTasks.Select(task => task.Level)];
}
