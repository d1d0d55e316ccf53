namespace RibbonRoom;

/// <summary>
/// Mails with rewards, which the player opens from the settings. The sign-in to the server reports whether there are any.
/// </summary>
public sealed class InboxFeature : GameFeature
{
    public override void StartHandlers(FeatureManager features, PlayerSave player) => InboxService.Initialize(player);
}
