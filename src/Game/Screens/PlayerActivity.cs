namespace RibbonRoom;

/// <summary>What the player is doing just now.</summary>
public static class PlayerActivity
{
    /// <summary>Nothing lies over her screen, nothing is under way on it, and she looks on. Whatever opens or begins by itself waits for this.</summary>
    public static bool IsIdleWithoutPopup => !PopupManager.IsAnyPopupActive() && IsIdle;

    /// <summary>
    /// The same for what belongs to an open popup: she has arrived, and is neither in a makeover, nor dressing a friend, nor on a visit.
    /// </summary>
    public static bool IsIdle =>
        !ScreenInput.IsAnyBlockActive
        && CurrentGame.IsHomeScreenSelected != CurrentGame.IsBoardShown
        && SceneController.Instance?.HomeScreenService
            is not ({ HomeUIController.IsUIHidden: true } or { CharacterVisitParent.Children.Count: > 0 });
}
