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

    /// <summary>True if no popup or ad is open or about to open, and all rewards have landed.</summary>
    public static bool IsGameIdle =>
        IsScreenIdleWithoutPopup
        && GameRoot.Instance is { IsAdOpen: false } gameRoot
        && !gameRoot.RewardFlights.AreRewardsFlying
        && !PopupManager.WillPopupOpenNextFrame;

    /// <summary>True if the player has not pressed a key, clicked, scrolled or moved the pointer for some seconds.</summary>
    public static bool IsPlayerIdleForSeconds(float seconds) => !Pointer.IsDown && Pointer.IdleSeconds >= seconds;

    /// <summary>True while items on the board move, or a customer is being served.</summary>
    public static bool IsBoardBusy =>
        CurrentGame.ShownBoard!.Grid.Positions.Exists(static position => position.Item is { Locks.IsBusy: true })
        || CurrentGame.TaskStrip!?.Cards.IsCustomerLeaving == true;
}
