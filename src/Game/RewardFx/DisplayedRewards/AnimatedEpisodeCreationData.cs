namespace RibbonRoom;

/// <summary>How large the rewards of an episode are: by how many there are, and by their kind.</summary>
public sealed class AnimatedEpisodeCreationData
{
    public Dictionary<int, float> ScaleFactorAccQuantity = [];
    public Dictionary<string, float> SingleUIScaleFactor = [];

    /// <summary>The size of a whole reward, plate and caption included.</summary>
    public float GetScaleForRewardCount(int rewardCount) => ScaleFactorAccQuantity.GetValueOrDefault(rewardCount, 1);

    /// <summary>The size of a reward's picture on its plate.</summary>
    public float GetImageScale(RewardEntry reward) =>
        SingleUIScaleFactor.GetValueOrDefault(
            reward.Kind switch
            {
                GameRewardType.UnlimitedEnergy => "unlimited",
                GameRewardType.Collectable => $"currency_{CounterCurrency.FindByItemSetId(reward.Id)?.Currency}".ToLowerInvariant(),
                GameRewardType.Item => $"{reward.Id}_{reward.Level}",
                _ => "default",
            },
            SingleUIScaleFactor.GetValueOrDefault("default", 1)
        );
}
