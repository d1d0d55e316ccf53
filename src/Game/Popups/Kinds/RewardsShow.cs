/*
 * Opens the rewards show for the given data under the height-scaled parent, naming its template
 * because that differs from the class name.
 */
namespace VevazAzovaz.Popups;

// The full-screen rewards show.
public static partial class PopupManager
{
    public static void ShowRewardsShowAreaPopup(RuntimeData request) =>
        ShowNow(() =>
            Factory.Show<RewardsShowAreaPresenter>(
                false,
                show => show.Initialize(request),
                PopupParentType.HeightScaled,
                template: "RewardsShowAreaPopup"
            )
        );
}
