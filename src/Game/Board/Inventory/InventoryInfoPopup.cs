namespace RibbonRoom;

/// <summary>Explains the inventory tab for archived spawners with a series of pictures.</summary>
public sealed class InventoryInfoPopup : BasePopup
{
    public List<Node> NodesShownOneByOne = [];

    public override string GetNameForAnalytics() => "spawner_inventory_info";

    public override bool IgnoresBackgroundClicks() => false;

    public void Initialize() => ShowPartsOneByOne(NodesShownOneByOne).FireAndForget();
}
