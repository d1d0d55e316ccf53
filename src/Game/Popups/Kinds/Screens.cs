namespace VevazAzovaz.Popups;

// The popups behind the counters, and the archive's.
public static partial class PopupManager
{
    public static void ShowEarnCoinsPopup(bool isInsufficientCoin, bool openGameplay) =>
        ShowNow(
            () => Factory.Show<EarnCoinsPopup>(true, popup => popup.Initialize(isInsufficientCoin, openGameplay)),
            () => Board?.EventEntity == null && !IsPopupActive<EarnCoinsPopup>()
        );
}

public sealed partial class PopupManagerRouter : IEventReceiver<CameraEvent.CameraChangeCompletedPostEvent>
{
    /// <summary>A chain retires at home, with the level-up; its offer is made when the player is back at the board.</summary>
    public void OnEvent(CameraEvent.CameraChangeCompletedPostEvent e)
    {
        if (Live.ShownBoard?.EventEntity is { IsProgressPopupShown: false })
            PopupManager.Open<BoardEventProgressPopup>(popup => popup.Initialize(), byItself: true);
        if (PopupManager.IsGameplayActive)
            PopupManager.Manners.EndVisit();
        // Whoever went elsewhere has done without what was to return after the shop.
        PopupManager.Forget<IReturnsAfterShop>();
        PopupManager.ForgetOtherScreens();
        if (!PopupManager.IsGameplayActive || TutorialController.Instance.IsActiveTutorialExists())
            return;
        // A race rests until its next sprint is announced, and the board's coins don't count so long.
        PopupManager.InvokeDuePopups();
    }
}
