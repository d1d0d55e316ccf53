/*
 * Connects special offers to the game: it declares their remote config, creates shop packages of
 * the kind "Offer", and starts the handler with a schedule made for the player.
 */
namespace RibbonRoom;

public sealed class SpecialOffersFeature : GameFeature
{
    public static readonly RemoteFeature<SpecialOffersConfig> RemoteConfig = new("offers", new() { DownloadLevel = 2 });

    public override IEnumerable<RemoteFeature> RemoteConfigs => [RemoteConfig];

    public override ShopPackage? CreateShopPackage(string packageKind) => packageKind == "Offer" ? new ShopSpecialOfferPackage() : null;

    public override void StartHandlers(FeatureManager features, PlayerSave player) =>
        features.StartHandler(new SpecialOfferHandler(CreateSchedule(player)));

    private static SpecialOfferSchedule CreateSchedule(PlayerSave player)
    {
        // A copy, because the schedule adjusts the offers to this player.
        var schedule = new SpecialOfferSchedule(InMemorySaveCopier.CreateCopy(RemoteConfig.Value));
        var calendar = RemoteFeatures.FeatureCalendar.Value;
        // Besides planning, this counts the calendar's current offer in the player's saved offers,
        // if they exist.
        schedule.PlanOfferOfCalendar(calendar, player.PopupOffersEntity);
        schedule.AdjustOffersToPlayersEventVariants(calendar);
        return schedule;
    }
}
