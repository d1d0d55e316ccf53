namespace RibbonRoom;

/// <summary>Asks now and then whether the game is liked.</summary>
public sealed class RatingFeature : GameFeature
{
    public override void Start(MasterFeatureHandler features, BoardEntity player) => features.StartHandler(new NativeRateUsController());
}
