namespace RibbonRoom;

/// <summary>The keys of the shared object pools.</summary>
public static class ObjectPoolKeys
{
    public const string WarningTextPoolKey = "WarningText";
    public const string ItemPoolKey = "ItemController";
    public const string MiniBoardItemPoolKey = "MiniBoardItemController";
}
