namespace Tests;

internal static class NextPopup
{
    /// <summary>The game looks for it in its next frame; here at once.</summary>
    public static bool Look()
    {
        PopupManager.RequestPopupCheck();
        return PopupManager.TryOpenDuePopup();
    }
}
