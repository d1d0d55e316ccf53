namespace RibbonRoom;

public static class ScreenIdleCheck
{
    public static bool IsScreenIdleWithoutPopup => !PopupManager.IsAnyPopupActive() && IsScreenIdle;

    /// <summary>
    /// True if the input is not blocked and either the home screen or the board is fully shown, without a makeover or a character visit in
    /// progress. Popups may be open.
    /// </summary>
    public static bool IsScreenIdle =>
        !InputBlocker.IsAnyBlockActive
        && CurrentGame.IsHomeScreenSelected != CurrentGame.IsBoardShown
        && BoardSceneController.Instance?.HomeScreenService
            is not ({ HomeUIController.IsUIHidden: true } or { CharacterVisitScreenParent.Children.Count: > 0 });
}
