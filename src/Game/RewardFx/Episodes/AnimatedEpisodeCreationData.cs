namespace VevazAzovaz.RewardFx;

/// <summary>How large the rewards of an episode are: by how many there are, and by their kind.</summary>
public sealed class AnimatedEpisodeCreationData
{
    public Dictionary<int, float> ScaleFactorAccQuantity = [];
    public Dictionary<string, float> SingleUIScaleFactor = [];

    /// <summary>The size of a whole reward, plate and caption included.</summary>
    public float GetScaleFactorAccQuantity(int totalQuantity) => ScaleFactorAccQuantity.GetValueOrDefault(totalQuantity, 1);

    /// <summary>The size of a reward's picture on its plate.</summary>
    public float GetScale(string kind) => SingleUIScaleFactor.GetValueOrDefault(kind, SingleUIScaleFactor.GetValueOrDefault("default", 1));
}
