namespace RibbonRoom;

public static class ScreenActivity
{
    public static bool IsScreenIdleWithoutPopup => !PopupManager.IsAnyPopupActive() && IsScreenIdle;

    /// <summary>True if the input is not blocked and no makeover or character visit is in progress. Popups may be open.</summary>
    public static bool IsScreenIdle =>
        !InputBlocker.IsAnyBlockActive
        && CurrentGame.IsHomeScreenSelected != CurrentGame.IsBoardShown
        && BoardSceneController.Instance?.HomeScreenService
            is not ({ HomeUIController.IsUIHidden: true } or { CharacterVisitScreenParent.Children.Count: > 0 });
}
