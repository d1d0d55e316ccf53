namespace Tests;

internal static class DuePopupOpener
{
    /// <summary>Opens the next due popup at once instead of in the next frame. Returns whether there was one.</summary>
    public static bool TryOpenDuePopupImmediately()
    {
        PopupManager.RequestCheckForDuePopups();
        return PopupManager.TryOpenDuePopup();
    }
}
