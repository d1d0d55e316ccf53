namespace Tests;

internal static class DuePopup
{
    /// <summary>Opens the next popup that is due at once, instead of in the next frame, and returns whether there was one.</summary>
    public static bool TryOpen()
    {
        PopupManager.RequestPopupCheck();
        return PopupManager.TryOpenDuePopup();
    }
}
