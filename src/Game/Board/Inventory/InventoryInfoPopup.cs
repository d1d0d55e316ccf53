namespace RibbonRoom;

/// <summary>Explains the shelf for retired spawners, one picture after the other.</summary>
public sealed class InventoryInfoPopup : BasePopup
{
    public List<Node> AnimatedNodes = [];

    public override string GetReportedName() => "spawner_inventory_info";

    public override bool IgnoresBackgroundClicks() => false;

    public void Initialize() => ShowPartsOneByOne(AnimatedNodes).FireAndForget();
}
