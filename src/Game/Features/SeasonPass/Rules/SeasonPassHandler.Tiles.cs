namespace RibbonRoom;

// The pass is offered in the shop and among the ways to get energy, and sold in the season's own popup only.
public sealed partial class SeasonPassHandler : IShopTileHandler
{
    public string? GetShopSection() => CurrentGame.Season is { SellsPass: true } ? "SeasonPassSection" : null;

    public string? GetEnergyStrip() => CurrentGame.Season is { SellsPass: true, Record.IsPaid: false } ? "SeasonPassEnergyStrip" : null;
}
