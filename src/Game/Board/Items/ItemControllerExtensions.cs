/*
 * Gives the ItemInfo of an item or its runtime data; a controller that is not alive gives
 * ItemInfo.Empty, so callers need no check of their own.
 */
namespace RibbonRoom;

public static class ItemControllerExtensions
{
    public static ItemInfo ToItemInfo(this ItemRuntimeData? data) => (data?.ItemEntity).ToItemInfo();

    public static ItemInfo ToItemInfo(this ItemController? item) => item.IsAlive() ? item.ItemRuntimeData.ToItemInfo() : ItemInfo.Empty;
}
