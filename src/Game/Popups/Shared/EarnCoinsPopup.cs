/*
 * Tells the player where coins come from, with a title that depends on whether coins were just
 * lacking. Open does nothing on the event board screen or while this popup is already open.
 */
namespace RibbonRoom;

/// <summary>Explains that coins are earned on the board, and can open the board.</summary>
public class EarnCoinsPopup : BasePopup
{
    public Button PlayButton = null!;

    public override string GetNameForAnalytics() => "earn_coins";

    public static void Open(bool hasTooFewCoins = false)
    {
        if (!CurrentGame.IsEventBoardScreenSelected && !PopupManager.IsPopupActive<EarnCoinsPopup>())
            PopupManager.Open<EarnCoinsPopup>(popup => popup.Initialize(hasTooFewCoins));
    }

    public void Initialize(bool hasTooFewCoins)
    {
        TitleText!.Text = LocalizedTexts.Get(hasTooFewCoins ? "key_earncoins_notenoughcoins" : "key_earncoins_earncoins");
        PlayButton.Clicked += () =>
        {
            // Calls Close directly, so this path does not request the final intro step as
            // OnCloseClicked does.
            Close();
            if (!CurrentGame.IsBoardShown)
                BoardSceneController.Instance!.ScreenNavigator.OpenGameplayScreen();
        };
    }

    public override void OnCloseClicked()
    {
        Tutorials.RequestFinalIntroStepIfNext();
        Close();
    }
}
