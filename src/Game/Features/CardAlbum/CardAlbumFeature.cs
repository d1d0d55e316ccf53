namespace VevazAzovaz.TimedFeatures;

/// <summary>A book of cards that opens anew every few weeks. Its cards come out of packs.</summary>
public sealed class CardAlbumFeature : GameFeature
{
    public override void Start(MasterFeatureHandler features, BoardEntity player)
    {
        var config = VeskClient.GetFeatureValue<VeskCardCollectionConfig>(Features.KeyCardCollectionConfig) ?? new() { Disable = true };
        var calendar = VeskClient.GetFeatureValue<VeskFeatureCalendarConfig>(Features.KeyFeatureCalendar);
        // Also while no album runs: then the manager exchanges the packs that reach the player.
        features.StartHandler(new CardCollectionHandlerManager(player, config, calendar?.CardCollectionCycle));
    }
}
