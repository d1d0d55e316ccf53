/*
 * Opens the energy multiplier popup for the given handler and type, provided that no tutorial and
 * no other popup is active.
 */
namespace VevazAzovaz.Popups;

public static partial class PopupManager
{
    public static void ShowEnergyMultiplierPopup(EnergyMultiplierHandler handler, EnergyMultiplierPopupType popupType, bool isUserClick) =>
        ShowNow(
            () => Factory.Show<EnergyMultiplierPopup>(isUserClick, popup => popup.Initialize(handler, popupType)),
            () => !Service.IsTutorialActive() && !IsAnyPopupActive()
        );
}
