namespace RibbonRoom.Screens;

/// <summary>Tells the player that coins are earned on the board, and can take her there.</summary>
public class EarnCoinsPopup : BasePopup
{
    public Button PlayButton = null!;

    public override Action CloseAction => ClosePopupClick;

    public override string GetName() => "earn_coins";

    public static void Open(bool isInsufficientCoin, bool openGameplay)
    {
        if (!Live.IsEventScreen && !PopupManager.IsPopupActive<EarnCoinsPopup>())
            PopupManager.Open<EarnCoinsPopup>(popup => popup.Initialize(isInsufficientCoin, openGameplay));
    }

    public void Initialize(bool insufficientCoin, bool openGameplayScreen)
    {
        TitleText!.Text = Texts.Get(insufficientCoin ? "key_earncoins_notenoughcoins" : "key_earncoins_earncoins");
        PlayButton.Clicked += () =>
        {
            PopupManager.DismissPopupPreventAutoPopup(this);
            if (openGameplayScreen)
                SceneController.Instance!.ScreenNavigator.OpenGameplayScreen();
        };
    }

    public override void ClosePopupClick()
    {
        TutorialController.Instance.OfferTheWayBack();
        PopupManager.DismissPopupPreventAutoPopup(this);
    }
}
