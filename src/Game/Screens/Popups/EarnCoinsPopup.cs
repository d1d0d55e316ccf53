/*
 * Opens at most one copy of itself, and not on an event screen, with a title that depends on
 * whether the player was short of coins. The play button closes the popup and leads to the board,
 * while dismissing it lets the tutorial offer a way back first.
 */
namespace RibbonRoom;

/// <summary>Tells the player that coins are earned on the board, and can take her there.</summary>
public class EarnCoinsPopup : BasePopup
{
    public Button PlayButton = null!;

    public override string GetName() => "earn_coins";

    public static void Open(bool isInsufficientCoin = false)
    {
        if (!CurrentGame.IsEventScreen && !PopupManager.IsPopupActive<EarnCoinsPopup>())
            PopupManager.Open<EarnCoinsPopup>(popup => popup.Initialize(isInsufficientCoin));
    }

    public void Initialize(bool isInsufficientCoin)
    {
        TitleText!.Text = LocalizedTexts.Get(isInsufficientCoin ? "key_earncoins_notenoughcoins" : "key_earncoins_earncoins");
        PlayButton.Clicked += () =>
        {
            Close();
            // On the board already, closing the popup is enough.
            if (!CurrentGame.IsBoardShown)
                SceneController.Instance!.ScreenNavigator.OpenGameplayScreen();
        };
    }

    public override void ClosePopupClick()
    {
        TutorialController.Instance.OfferTheWayBack();
        Close();
    }
}
