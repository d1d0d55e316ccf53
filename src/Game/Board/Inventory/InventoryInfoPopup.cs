namespace RibbonRoom;

/// <summary>Explains the shelf for retired spawners, one picture after the other.</summary>
public sealed class InventoryInfoPopup : BasePopup
{
    public List<Node> AnimateObjects = [];

    public override string GetName() => "spawner_inventory_info";

    public override bool DisableDismissWithBackgroundClick() => false;

    public void Initialize() => BringIn(AnimateObjects).Forget();
}
