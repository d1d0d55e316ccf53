namespace Tests;

internal static class DuePopup
{
    /// <summary>Opens the next due popup at once instead of in the next frame. Returns whether there was one.</summary>
    public static bool TryOpenNext()
    {
        PopupManager.RequestPopupCheck();
        return PopupManager.TryOpenDuePopup();
    }
}
