/*
 * Opens notices, questions and loading popups. Most methods only wrap a factory call in ShowNow,
 * while the energy pre-popup and the two loading popups add a condition against a second copy. The
 * loading popups are taken down through their own dismiss methods.
 */
using LoadingType = VevazAzovaz.Popups.BaseLoadingPopup.LoadingPopupType;

namespace VevazAzovaz.Popups;

// Notices, questions and waiting.
public static partial class PopupManager
{
    public static void ShowRescuedSave(bool isLost) =>
        ShowNow(() => Factory.Show<RescuedSavePopup>(false, popup => popup.Initialize(isLost)));

    /// <summary>
    /// The first two strings are text keys, the third is the trigger passed along with them.
    /// </summary>
    public static void ShowNewerSave() => ShowNow(() => Factory.ShowNotice("key_newer_save_title", "key_newer_save_desc", "newer_save"));

    public static void ShowQuitPopup() => ShowNow(() => Factory.Show<QuitPopup>(true));

    public static void ShowPreEnergyPopup() =>
        ShowNow(
            () => Factory.Show<EnergyPrePopup>(true, options: new() { UseSoundHapticOnClick = false }),
            () => !IsPopupActive<EnergyPrePopup>()
        );

    /// <param name="quitKey">What the button says that gives it up.</param>
    public static void ShowCommonLastChancePopup(
        string popupName,
        BasePopup? offerPopup,
        string titleKey,
        string descKey,
        string? quitKey = null
    ) => ShowNow(() => Factory.ShowCommonLastChancePopup(popupName, offerPopup, titleKey, descKey, quitKey));

    /// <summary>
    /// While a circular loading popup is up the condition fails, so the first call's
    /// enableInputOnDestroy stays in force.
    /// </summary>
    public static void ShowCircularLoadingPopup(bool enableInputOnDestroy) =>
        ShowNow(() => Factory.ShowCircularLoadingPopup(enableInputOnDestroy), () => !IsLoadingPopupActive(LoadingType.Circular));

    public static void ShowShopLoadingPopup() => ShowNow(Factory.ShowShopLoadingPopup, () => !IsLoadingPopupActive(LoadingType.Shop));

    /// <summary>
    /// Goes through the active popups and compares the loading type, not the class. Reads the field
    /// and not the property, so a missing service simply means that nothing is loading.
    /// </summary>
    public static bool IsLoadingPopupActive(LoadingType type) =>
        _service?.ActivePopups.Exists(popup => popup is BaseLoadingPopup loading && loading.LoadingType == type) ?? false;

    /// <summary>
    /// Dismisses by class, while the check above goes by loading type, so the class and its type
    /// must stay paired.
    /// </summary>
    public static void DismissCircularLoadingPopup() => Service.TryForceDismissPopups<CircularLoadingPopup>();

    public static void DismissShopLoadingPopup() => Service.TryForceDismissPopups<ShopLoadingPopup>();
}

public sealed partial class PopupFactory
{
    public void ShowNotice(string titleKey, string descriptionKey, string trigger) =>
        Show<NoticePopup>(false, popup => popup.Initialize(titleKey, descriptionKey, trigger));

    public void ShowCommonLastChancePopup(string popupName, BasePopup? offerPopup, string titleKey, string descKey, string? quitKey) =>
        Show<CommonLastChancePopup>(true, popup => popup.Initialize(popupName, offerPopup, titleKey, descKey, quitKey));

    /// <summary>
    /// Opens with IsOpenImmediate, which the shop's loading popup does not ask for.
    /// </summary>
    public void ShowCircularLoadingPopup(bool enableInputOnDestroy) =>
        Show<CircularLoadingPopup>(true, popup => popup.Initialize(enableInputOnDestroy), options: new() { IsOpenImmediate = true });

    public void ShowShopLoadingPopup() => Show<ShopLoadingPopup>(true);
}
