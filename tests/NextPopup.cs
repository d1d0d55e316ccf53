namespace Tests;

internal static class NextPopup
{
    /// <summary>Opens the next popup that is due at once, instead of in the next frame, and returns whether there was one.</summary>
    public static bool Look()
    {
        PopupManager.RequestPopupCheck();
        return PopupManager.TryOpenDuePopup();
    }
}
