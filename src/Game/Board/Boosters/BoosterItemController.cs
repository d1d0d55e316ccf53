namespace VevazAzovaz.Board;

/// <summary>One button of the booster bar.</summary>
public partial class BoosterItemController : BaseSubscriber
{
    public BoosterItemData BoosterItemData { get; set; } = null!;
}
