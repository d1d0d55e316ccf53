namespace VevazAzovaz.RemoteConfig;

/// <summary>The makeover tasks of all characters and what they pay.</summary>
public class BalanceMetaTaskConfigModel
{
    public List<VeskMetaCharacterReward> VeskMetaCharacterRewardList = [];
    public MetaTaskData MainMetaTaskData = new();
}
