namespace VevazAzovaz.TimedFeatures;

/// <summary>The daily prize wheel.</summary>
public sealed class PrizeWheelFeature : GameFeature
{
    public override void Start(MasterFeatureHandler features, BoardEntity player) => features.StartHandler(new DailyJackpotHandler());
}
