namespace VevazAzovaz.Popups;

public static partial class PopupManager
{
    public static void ShowItemTree(
        ItemInfo itemInfo,
        bool showItemPercentages,
        LocationHandler? locationHandler,
        ItemEntity? itemEntity
    ) => ShowNow(PopupType.ItemTree, () => Factory.ShowItemTree(new(itemInfo, showItemPercentages, locationHandler, itemEntity)));

    public static void EnqueueItemTreeTriggered(ItemTreePopupContext context) =>
        EnqueueForced(PopupType.ItemTree, () => Factory.ShowItemTree(context));

    public static void ShowDiscoveryBoxClick() => ShowDiscoveryBox(false, false);

    public static void ShowDiscoveryBoxFirstTime() => ShowDiscoveryBox(true, false);

    public static void ShowDiscoveryBoxLevelUp() => ShowDiscoveryBox(false, true);

    private static void ShowDiscoveryBox(bool firstShow, bool levelUp) =>
        ShowNow(PopupType.DiscoveryBox, () =>
            Factory.Show<DiscoveryBoxPopup>(!firstShow && !levelUp, popup => popup.Initialize(BoardEntity, levelUp, firstShow))
        );
}

public sealed partial class PopupFactory
{
    public void ShowItemTree(ItemTreePopupContext context) => Show<ItemTreePopup>(true, popup => popup.Initialize(Board, context));
}
