namespace RibbonRoom;

// The pass is offered in the shop and among the ways to get energy, and sold in the season's own popup only.
public sealed partial class SeasonPassHandler : IShopTileHandler
{
    public string? GetShopSection() =>
        Season is { Available: true, IsOver: false, SeasonPassItemEntity: { } record }
        && IAPController.TakesPayments
        && !(Season.SellsSuperPass ? record.IsPaidSuper : record.IsPaid)
            ? "SeasonPassSection"
            : null;

    public string? GetEnergyStrip() => GetShopSection() != null && !Season.SeasonPassItemEntity!.IsPaid ? "SeasonPassEnergyStrip" : null;
}
