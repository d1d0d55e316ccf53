namespace RibbonRoom;

/// <summary>The makeover tasks of all characters and their rewards.</summary>
public class BalanceMetaTaskConfigModel
{
    [JsonProperty("VeskMetaCharacterRewardList")]
    [RequiredContent("makeovers give no rewards")]
    public List<MetaRewardConfig> MetaCharacterRewardList = [];
    public MetaTaskData MainMetaTaskData = new();

    /// <summary>Returns the levels of all characters that have makeover tasks.</summary>
    public HashSet<int> GetCharacterLevels() => [.. MainMetaTaskData.MetaTasks.Select(task => task.Level)];
}
