namespace RibbonRoom;

/// <summary>How large the rewards of an episode are: by how many there are, and by their kind.</summary>
public sealed class AnimatedEpisodeCreationData
{
    public Dictionary<int, float> ScaleFactorAccQuantity = [];
    public Dictionary<string, float> SingleUIScaleFactor = [];

    /// <summary>The size of a whole reward, plate and caption included.</summary>
    public float GetScaleFactorAccQuantity(int totalQuantity) => ScaleFactorAccQuantity.GetValueOrDefault(totalQuantity, 1);

    /// <summary>The size of a reward's picture on its plate.</summary>
    public float GetScale(RewardEntry prize) =>
        SingleUIScaleFactor.GetValueOrDefault(
            prize.Kind switch
            {
                GameRewardType.UnlimitedEnergy => "unlimited",
                GameRewardType.Collectable => $"currency_{CounterCurrency.Of(prize.Id)?.Currency}".ToLowerInvariant(),
                GameRewardType.Item => $"{prize.Id}_{prize.Level}",
                _ => "default",
            },
            SingleUIScaleFactor.GetValueOrDefault("default", 1)
        );
}
