/*
 * Answers or closes the current popup, one step per call. Energy and choice popups have their own
 * answers; others get a payment or a known button, and a tap beside them or Escape as the last
 * resort.
 */
namespace Workbench;

public sealed partial class SimulatedPlayer
{
    private void AdvanceOrCloseCurrentPopup()
    {
        Wait(SecondsToReadScreen);
        // A tutorial may have started in the popup that has just opened.
        if (IsInTutorial)
            return;
        // If no refill is possible, the energy popup is closed like any other.
        if (game.PopupName == nameof(EnergyPopup) && TryRefillEnergy())
            return;
        if (game.PopupName is nameof(PickBoxSelectionPopup) or nameof(DailyChallengeRewardChoicePopup))
        {
            TapIfVisible("row/Options", "DailyChallengeRewardOption/SelectButton");
            TapIfVisible("PickButton");
            return;
        }
        // The popup may have closed by itself during the wait above.
        if (game.PopupName == "none" || !game.AcceptsInput)
            return;
        var hasAnswered = (CanAffordMakeover && TapIfVisible("PayButton")) || TryTapMainOrCloseButton();
        if (!hasAnswered && game.PopupName != "none")
            ClosePopupByTapOrEscape();
    }

    private bool TryTapMainOrCloseButton() =>
        TapIfVisible(
            "NewCharacterPopup/UnlockButton",
            "CardPackOpeningPopup/CollectButton",
            "CardPackOpeningPopup/BackgroundButton",
            "DeclineOfferPopup/QuitButton",
            "Popup/CloseButton",
            $"{game.PopupName}/CloseButton",
            "Popup/MainButton",
            "ContinueButton"
        );

    private void ClosePopupByTapOrEscape()
    {
        Tap(new(Screen.Width / 2, 100));
        // Escape is only pressed if the tap left the popup open, so that it doesn't act on the
        // screen below.
        if (game.AcceptsInput && game.PopupName != "none")
            game.PressKey(Key.Escape);
    }
}
