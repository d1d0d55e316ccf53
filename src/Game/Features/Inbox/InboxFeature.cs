namespace RibbonRoom;

/// <summary>Letters with gifts, behind the gear. Whether there are any, the sign-in to the town tells.</summary>
public sealed class InboxFeature : GameFeature
{
    public override void StartHandlers(MasterFeatureHandler features, BoardEntity player) => InboxService.Initialize(player);
}
