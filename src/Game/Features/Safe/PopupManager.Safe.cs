/*
 * Opens the safe's popups, either through the queue of automatic popups or at once. Both ways to
 * the main popup end in ShowOrlansSafePopup, which shows nothing without a package and passes on
 * whether the player clicked.
 */
namespace VevazAzovaz.Popups;

public static partial class PopupManager
{
    /// <summary>Opens by itself when the player first meets the safe, when it can be opened, and when it is full.</summary>
    public static void EnqueueOrlansSafe()
    {
        // Keeps the popup from being queued twice, or while it is already open.
        if (!HasPopupRequest(PopupType.OrlansSafe) && !IsPopupActive<OrlanSafeMainPopup>())
            EnqueueAuto(
                PopupType.OrlansSafe,
                () => Factory.ShowOrlansSafePopup(false),
                () => OrlansSafeHandler.Current is { IsActive: true }
            );
    }

    public static void ShowInstantOrlansSafe(bool isUserClick) =>
        ShowNow(PopupType.OrlansSafe, () => Factory.ShowOrlansSafePopup(isUserClick));

    public static void ShowInstantOrlansSafeInfo() =>
        ShowNow(PopupType.OrlansSafeInfo, () => Factory.Show<OrlanSafeInfoPopup>(true, popup => popup.Initialize()));
}

public sealed partial class PopupFactory
{
    public void ShowOrlansSafePopup(bool isUserClick)
    {
        if (OrlansSafeHandler.Package is not { } package)
            return;
        var safe = Show<OrlanSafeMainPopup>(isUserClick, popup => popup.Initialize(package));
        // Only an automatic opening starts the pending lesson on the info button; a player's own
        // click brings up just the popup.
        if (safe is OrlanSafeMainPopup { InfoButton: var info } && !isUserClick && Lessons.IsPending(TutorialIndex.SafeInfo))
            Lessons.Start(TutorialIndex.SafeInfo, [info]);
    }
}
