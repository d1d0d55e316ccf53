namespace RibbonRoom;

/// <summary>Asks the player from time to time for a rating of the game.</summary>
public sealed class RatingFeature : GameFeature
{
    public override void StartHandlers(FeatureManager features, PlayerSave player) => features.StartHandler(new GameRatingHandler());
}
