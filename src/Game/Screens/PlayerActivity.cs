namespace RibbonRoom;

/// <summary>What the player is doing just now.</summary>
public static class PlayerActivity
{
    /// <summary>Nothing lies over her screen, nothing is under way on it, and she looks on. Whatever opens or begins by itself waits for this.</summary>
    public static bool IsFree => !PopupManager.IsAnyPopupActive() && IsAtRest;

    /// <summary>
    /// The same for what belongs to an open popup: she has arrived, and is neither in a makeover, nor dressing a friend, nor on a visit.
    /// </summary>
    public static bool IsAtRest =>
        !ScreenInput.IsBusy
        && CurrentGame.IsHomeChosen != CurrentGame.IsBoardShown
        && SceneController.Instance?.MetaContextService
            is not ({ HomeUIController.IsStageCleared: true } or { MetaEditParent.Children.Count: > 0 });
}
