namespace VevazAzovaz.RewardFx;

/// <summary>The contents of a reward widget's bubble.</summary>
public abstract class RewardImageInfoBaseController : Component
{
    protected BaseRewardImageInfo RewardImageInfo { get; private set; } = null!;

    public virtual void SetCustomInfo(BaseRewardImageInfo rewardImageInfo, ICustomRewardInfo customRewardInfo) =>
        RewardImageInfo = rewardImageInfo;

    public virtual void ActivateInfo() => Node.SetActive(true);

    public virtual void DeactivateInfo() => Node.SetActive(false);

    public virtual void OnDeselect() => DeactivateInfo();

    /// <summary>What may be pressed without closing the bubble.</summary>
    public abstract List<Node> GetOnDeselectObjects();
}
