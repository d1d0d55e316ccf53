namespace RibbonRoom;

/// <summary>The tags with which the nodes of the board's buttons are found, and the keys of the shared object pools.</summary>
public static class NodeTagsAndPoolKeys
{
    public const string InventoryButtonTag = "InventoryButton";
    public const string WarningTextPoolKey = "WarningText";
    public const string ItemPoolKey = "ItemController";
    public const string MiniBoardItemPoolKey = "MiniBoardItemController";

    public static bool IsInventoryButton(Node node) => node.Tag == InventoryButtonTag;
}
