namespace VevazAzovaz.TimedFeatures;

/// <summary>The heroine's safe: finished tasks fill it with gems, and opening it costs money.</summary>
public sealed class SafeFeature : GameFeature
{
    public override void Start(MasterFeatureHandler features, BoardEntity player) => features.StartHandler(new OrlansSafeHandler());
}
