/*
 * Opens the discovery box for a click, a first showing or a level-up, and only the click, where
 * both flags are false, counts as the player's own.
 */
namespace VevazAzovaz.Popups;

public static partial class PopupManager
{
    public static void ShowDiscoveryBoxClick() => ShowDiscoveryBox(false, false);

    public static void ShowDiscoveryBoxFirstTime() => ShowDiscoveryBox(true, false);

    public static void ShowDiscoveryBoxLevelUp() => ShowDiscoveryBox(false, true);

    private static void ShowDiscoveryBox(bool firstShow, bool levelUp) =>
        ShowNow(() => Factory.Show<DiscoveryBoxPopup>(!firstShow && !levelUp, popup => popup.Initialize(BoardEntity, levelUp, firstShow)));
}
