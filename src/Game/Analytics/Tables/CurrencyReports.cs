using static Tavrel.FirebaseEvent;

namespace VevazAzovaz.Analytics;

/// <summary>What the player gains and spends.</summary>
internal sealed class CurrencyReports : ReportTable
{
    public CurrencyReports()
    {
        Row<CoinGet>("coin_get").Of(e => e.BoardEntity).Text("trigger", e => e.Trigger).Real("amount", e => e.Amount).Common().Season();
        Row<CoinSpend>("coin_spend")
            .Of(e => e.BoardEntity)
            .Text("trigger", e => e.Trigger)
            .Whole("amount", e => e.Amount)
            .Common()
            .Season();
        Row<GemGet>("gem_get").Of(e => e.BoardEntity).Text("trigger", e => e.Trigger).Real("amount", e => e.Amount).Common().Season();
        Row<GemSpend>("gem_spend")
            .Of(e => e.BoardEntity)
            .Text("trigger", e => EventTag == "" ? e.Trigger : $"{e.Trigger}_{EventTag}")
            .Whole("amount", e => e.Amount)
            .Common()
            .Season();
        Row<XPGet>("xp_get").Of(e => e.BoardEntity).Text("trigger", e => e.Trigger).Real("amount", e => e.Amount).Common().Season();
    }
}
