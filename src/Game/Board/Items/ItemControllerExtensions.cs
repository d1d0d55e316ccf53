namespace RibbonRoom;

/// <summary>Converts items on a board to their <see cref="ItemInfo"/>.</summary>
public static class ItemControllerExtensions
{
    public static ItemInfo ToItemInfo(this ItemRuntimeData? data) => (data?.ItemEntity).ToItemInfo();

    public static ItemInfo ToItemInfo(this ItemController? item) => item.IsAlive() ? item.ItemRuntimeData.ToItemInfo() : ItemInfo.Empty;
}
