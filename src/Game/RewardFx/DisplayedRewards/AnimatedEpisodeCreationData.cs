namespace RibbonRoom;

/// <summary>The sizes of displayed rewards, depending on their number and kind.</summary>
public sealed class AnimatedEpisodeCreationData
{
    public Dictionary<int, float> ScaleFactorAccQuantity = [];
    public Dictionary<string, float> SingleUIScaleFactor = [];

    /// <summary>Returns the scale of each reward, including its plate and caption, if this many rewards are displayed together.</summary>
    public float GetScaleForRewardCount(int rewardCount) => ScaleFactorAccQuantity.GetValueOrDefault(rewardCount, 1);

    /// <summary>Returns the scale of a reward's sprite on its plate.</summary>
    public float GetRewardImageScale(RewardEntry reward) =>
        SingleUIScaleFactor.GetValueOrDefault(
            reward.Kind switch
            {
                RewardKind.UnlimitedEnergy => "unlimited",
                RewardKind.Collectable => $"currency_{CurrencyKind.FindById(reward.Id)?.CollectableType}".ToLowerInvariant(),
                RewardKind.Item => $"{reward.Id}_{reward.ItemLevel}",
                _ => "default",
            },
            SingleUIScaleFactor.GetValueOrDefault("default", 1)
        );
}
