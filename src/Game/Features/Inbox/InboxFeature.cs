namespace RibbonRoom;

/// <summary>Letters with gifts, behind the gear. Whether there are any, the sign-in to the town tells.</summary>
public sealed class InboxFeature : GameFeature
{
    public override void Start(MasterFeatureHandler features, BoardEntity player) => CouponClientService.Init(player);
}
