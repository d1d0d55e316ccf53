namespace RibbonRoom;

/// <summary>Asks now and then whether the game is liked.</summary>
public sealed class RatingFeature : GameFeature
{
    public override void StartHandlers(MasterFeatureHandler features, BoardEntity player) => features.StartHandler(new RatingHandler());
}
