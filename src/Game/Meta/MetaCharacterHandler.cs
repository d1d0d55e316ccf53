namespace VevazAzovaz.Meta;

/// <summary>Knows which makeover tasks pay a reward of their own.</summary>
public partial class MetaCharacterHandler
{
    public static GameMainReward? GetMetaTaskReward(MetaTaskItem task) =>
        VeskModelBalanceConfig.GetBalanceConfig().BalanceMetaTaskConfig.VeskMetaCharacterRewardList
            .Find(reward => reward.CharacterLevel == task.Level && reward.TaskNo == task.TaskNo)?.MetaCharacterReward;
}
